/*
 * Serves the notices and the head pictures of the home tab from fixed lists. Notices point to
 * their group by its position in `groups`, and their dates are counted back from today, so they
 * never grow old. The pictures are drawn as SVG when the list is asked for and put among the
 * database's files under the path that the answer names.
 */
import { day } from '../../server/days';
import { service } from '../../server/service';

/**
 * Ids follow the position, from 6101 to 6103. Reordering the names would move notices to another
 * group.
 */
const groups = ['通知公告', '制度流程', '活动通知'].map((name, at) => ({ GROUP_ID: String(6101 + at), GROUP_NAME: name }));

/** Company notices: group, days ago, title, abstract. */
const notices: [group: number, ago: number, title: string, text: string][] = [
  [0, 0, '元旦假期营业时间调整', '各店请按商场要求排班，并在系统中更新'],
  [0, 1, '新版会员权益说明已上线', '金卡会员生日当月可享双倍积分'],
  [0, 3, '关于规范收银小票签名的通知', '退换货必须由店长签字'],
  [0, 6, '冬季陈列标准图册', '请在本周五前完成调整并上传照片'],
  [0, 9, '年度优秀导购评选开始', '每店推荐一名，截止月底'],
  [0, 12, '系统升级公告', '周三凌晨两点至四点暂停服务'],
  [1, 2, '调拨单处理时限调整', '收货须在到店后二十四小时内确认'],
  [1, 15, '店铺现金管理办法', '每日营业款次日中午前存入'],
  [2, 1, '双旦满赠活动细则', '满一千赠羊绒围巾一条，赠完即止'],
  [2, 4, '会员日邀约话术', '配合新品到店，优先联系三十天未到店的会员'],
];

// Only section type "4" has groups; others get an empty list.
service(
  'keloBrelService.brelservice.QueryFashionGroupBySectionTypeService',
  { form: 'invoke', keys: 'section_type' },
  ({ text }) => (text('section_type') === '4' ? groups : []),
);

service(
  'com.kelo.app.brelservice.fashion.VQQueryFashionService',
  { form: 'invoke', keys: 'pageindex pagesize user_id isBoss? depot_id? querySearch? type_id? group_id? home_display?' },
  (ask) => {
    // A missing or unknown group id gives -1, which below means notices of all groups.
    const group = groups.findIndex(({ GROUP_ID }) => GROUP_ID === ask.text('group_id'));
    // `at` is the position in the full list, so a notice keeps its id under any filter: the first
    // is 6201, the tenth 6210. Notices from today and yesterday have read state "0", older ones
    // "1".
    return ask.page(
      notices.flatMap(([of, ago, newTitle, newAbstract], at) =>
        (of === group || group < 0) && ask.matches(newTitle)
          ? {
              newId: String(6201 + at),
              newTitle,
              newAbstract,
              coverImg: '',
              crDate: `${day(-ago)} 09:30:00`,
              READSTATE: ago < 2 ? '0' : '1',
              url: '',
            }
          : [],
      ),
    );
  },
);

/** The pictures at the head of one edition's home tab: what each stands for, its text, and its colours. */
const slides = [
  { REF_ID: '6209', type: 6, title: '双旦满赠', text: '满一千，赠羊绒围巾', paint: '#8c2f2b', light: '#c8644e' },
  { REF_ID: '5001', type: 0, title: '新年陈列大赛', text: '上传照片，赢取金币', paint: '#27475e', light: '#4f7f9c' },
  { REF_ID: '5102', type: 2, title: '金牌导购之路', text: '三十天，十二节课', paint: '#3f5634', light: '#75935d' },
];

service('mira-service-mobile/api/mobile/carousel/query/carousel', { form: 'microservice', keys: 'depotId' }, ({ db }) =>
  slides.map(({ title, text, paint, light, ...row }) => {
    // The path contains the slide's `REF_ID`, which must therefore be unique, or one picture would
    // replace another.
    const COVER_IMG = `Attachment/slide${row.REF_ID}.svg`;
    // Title and text go into the markup as they are, so they must not contain characters such as &
    // or <.
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 350 140"><path fill="${paint}" d="M0 0H350V140H0Z"/>
<circle cx="290" cy="30" r="84" fill="${light}" opacity=".55"/><circle cx="338" cy="118" r="62" fill="${light}"/>
<g fill="#fff" font-family="sans-serif"><text x="22" y="66" font-size="27" font-weight="600">${title}</text><text x="22" y="92" font-size="14" opacity=".85">${text}</text></g></svg>`;
    // Each call stores the pictures again under the same paths, so repeated calls replace the
    // files and don't pile them up.
    db.files.set(COVER_IMG, { type: 'image/svg+xml', content: Buffer.from(picture) });
    // `row` holds just `REF_ID` and `type`, as the texts and colours were taken out above and live
    // on in the picture.
    return { ...row, COVER_IMG, IMG_TYPE: 'attachment' };
  }),
);

/** A change of the user's role that he hasn't been told of: there is none. */
service('mira-service-mobile/api/mobile/msgnotify/show/rolemsg', { form: 'microservice', keys: '' }, () => ({}));
