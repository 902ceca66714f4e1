/*
 * Fills a member's detail page with panels that load independently of each other: facts, photos,
 * relatives, introduced customers, activities, memorial days, message switches, levels and
 * coupons. When the page is ready it draws the fact rows, asks for their values and starts each
 * panel. Edits of facts go through one shared save routine, while relatives, memorial days and
 * activities are changed on other pages, whose events make the matching list load again. The photo
 * list and the switches are kept in module variables, because tap handlers need them after the
 * start.
 */
import { $, definePage, doPhotoBrowser, Lang, type ServerRecord, toChineseNum, VekApi, VekApiUI } from 'core';
import { dayOf, flag, form, list, number, record, recordOf, request, retryAll, save, startCarousel, text, worded } from 'kit';
import { type FieldValue, fieldRows } from '../../../shared/fieldRows';
import { fondnessOf } from '../../_activities';
import { deletePhoto, listPhotos, pathOf, photoAdder } from '../../_album';
import { describeCoupon } from '../../_coupons';
import { memberFields, recordName, sexOf, valueOf } from '../../_fields';
import { aboutMember, onEntryChange, openEntry, vip_id } from '../../_member';
import { type Facts, saveField, showFacts } from '../../_rows';

const q71 = 'Vek.Q71.API.dll/Vek.Q71.API';
const dao = 'com.kelo.app.service.vip';
const archives = 'miraBillsVipService.vip.archives';

/** Asks a service that has pages for all its rows at once. */
const everything = { vip_id, pageindex: 0, pagesize: 1000 };

/**
 * Expects a day with the year first and dashes between, so 2024-05-01 is shown as 2024.05.01. The
 * age reckoning further down relies on the year staying in front.
 */
const dotted = (day: string) => dayOf(day).replaceAll('-', '.');
/**
 * Rows are counted from zero, so the first one gets the numeral for 1.
 */
const numbered = (index: number) => toChineseNum(index + 1);

const facts: Facts = {
  service: `${archives}.QueryVipInforByUniversalProperties`,
  params: { v1: { query_value: vip_id, department_id: VekApi.getLoginUser().DEPARTID, query_type: 0 } },
  names: ['vip_sex', ...memberFields.map(({ name }) => name)],
  read: valueOf,
  failure: '获取会员信息失败',
};

/** A list that loads again when the clerk taps the words that it shows instead of rows. */
function panelList(options: Parameters<typeof list>[0]): ReturnType<typeof list> {
  const panel = list(options);
  // The handler sits on the container and not on the words themselves, so it still works after the
  // list has redrawn its content. A block with the class failed is left out and doesn't start this
  // reload.
  $(options.at!).on('click', '.nodata:not(.failed)', () => panel.reload());
  return panel;
}

/**
 * Both are set while the page becomes ready, so handlers may use them only after that.
 */
let photos: ReturnType<typeof list>;
let sms: ReturnType<typeof record>;

/** A member's own facts, and what clerks have noted beside them. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.this-year').text(`（${new Date().getFullYear()}）`);
    $('.coupon-title').text(Lang.get('YOU_HUI_QUAN')!);
    fieldRows('.fields', memberFields, page.modifyVipInfo);
    void page.getV3VipInfo();
    photos = listPhotos('.album .slides-track', page.layOutPhotos);
    page.listPeople();
    page.listOccasions();
    page.getVipSmsControll();
    page.listHistory();
  },

  // -------------------------------------------------------------------------------------------- The member's facts

  async getV3VipInfo(): Promise<void> {
    VekApiUI.loader.show();
    const { success, data } = await request(facts.service, facts.params);
    if (success) return page.setVipInfos(recordOf(data));
    // A failed load leaves nothing to work with, so the clerk has to choose: confirming asks again
    // through this same method, as often as needed, and declining closes the window.
    const question = { msg: facts.failure, sureText: '点击重试', cancelText: '关闭' };
    if (await VekApiUI.confirmPop(question)) {
      retryAll();
      return page.getV3VipInfo();
    }
    device.windows.close();
  },

  // An answer without a record changes nothing on the page.
  setVipInfos: (found?: ServerRecord): void => found && showFacts(facts, found),

  modifyVipInfo: (name: string, wanted: FieldValue): Promise<unknown> =>
    saveField(facts, {
      name,
      wanted,
      // Builds the request from the member's record, and gives undefined instead of a request when
      // the record lacks the field.
      call(member) {
        const field = recordName(name);
        if (!(field in member)) return undefined;
        // Two departments are sent: the clerk's own as department_id and the one from the member's
        // record as vip_department_id. The computed key at the end means that one changed field
        // goes out at a time.
        const v1 = {
          department_id: VekApi.getLoginUser().DEPARTID,
          query_type: '0',
          query_value: vip_id,
          vip_department_id: text(member, 'department_id'),
          [field]: wanted.value,
        };
        return { service: `${archives}.UpdateVipInforByUncertainFields`, params: { v1 } };
      },
      failure: '修改会员信息失败',
      toastMilliseconds: 6000,
    }),

  // Tapping the sex that is already set ends here without a request. Otherwise the form changes
  // before the save is sent, and other pages hear of the change only when the save has succeeded.
  async modifySex(_: unknown, chip: HTMLElement) {
    const sex = chip.getAttribute('val')!;
    if (sex === form.value('vip_sex')) return;
    form.fill('vip_sex', sex);
    if (await page.modifyVipInfo('vip_sex', sexOf(sex))) VekApiUI.sendEvent('onModifyVipSex', { vip_id, sex });
  },

  // -------------------------------------------------------------------------------------------------------- Photos

  /** Each slide shows three photos. */
  layOutPhotos(track: HTMLElement) {
    // Detaching, unlike removing, keeps the handlers and data that jQuery holds for the tiles, so
    // they survive the move into slides.
    const tiles = $(track).children('.photo').detach().toArray();
    // The last slide takes what is left: 7 photos give ceil(7 / 3) = 3 slides with 3, 3 and 1
    // tiles.
    const slides = Array.from({ length: Math.ceil(tiles.length / 3) }, (_, at) =>
      $('<div class="slide photoes col3">').append(tiles.slice(at * 3, at * 3 + 3)),
    );
    // Without photos no carousel is started, and the dots of an earlier one have to be cleared by
    // hand.
    if (slides.length)
      startCarousel(
        '.album',
        slides.map(([slide]) => slide!),
      );
    else $('.album .slides-dots').empty();
  },

  onAddBtn: photoAdder(() => photos.refresh()),

  async onPhotoClick(photo: ServerRecord) {
    const id = text(photo, 'd0214_id');
    const tapped = await device.dialogs.actionSheet({ buttons: ['浏览'], destructive: '删除', cancel: '取消' });
    // The sheet answers with the position of the button, counted from 1: first viewing, then
    // deleting. Any other answer does nothing.
    if (tapped === 1) {
      const all = photos.records();
      const images = all.map((one) => VekApi.getImage(pathOf(one), 'vip'));
      // The position is found by object identity, so the photo must be the very object that the
      // list holds. An equal copy would give -1.
      doPhotoBrowser({ images, activeIndex: all.indexOf(photo), showList: false, tapClose: true });
    } else if (tapped === 2 && id && (await deletePhoto(id))) photos.reload();
  },

  onNewPhotoClick: () =>
    VekApiUI.openWindow('base', 'photo_list', { title: '会员相册', content: 'html/vip/photo_detail/photo_list', vip_id }),

  // ---------------------------------------------------------------------------------------------- Family and friends

  listPeople() {
    const families = panelList({
      at: '.families',
      row: 'family',
      service: worded(`${dao}.GetRelatedDaoService`, '获取会员家属成员列表失败'),
      query: everything,
      empty: '暂无数据,点击重新获取',
      fields(one, index) {
        // This also feeds the age, for which the server's own figure comes first. Otherwise the
        // birth year is taken from this year: 1990 seen in 2024 gives 34, whether or not the
        // birthday has passed. With no birthday the age stays empty too.
        const birthday = dotted(text(one, 'related_birthday'));
        return {
          number: numbered(index),
          sex: sexOf(text(one, 'related_sex')).shown,
          birthday,
          age: text(one, 'related_age') || (birthday && new Date().getFullYear() - Number(birthday.slice(0, 4))),
        };
      },
    });
    // Adding or editing a relative happens on another page, so the list waits for its event to
    // load again.
    onEntryChange('onAddFamily', families.reload);
    panelList({
      at: '.introduced',
      row: 'introduced',
      service: worded(`${dao}.GetIntroduceDaoService`, '获取会员转介绍客户列表失败'),
      query: everything,
      empty: '暂无数据,点击重新获取',
      fields: (one) => ({ joined: dotted(text(one, 'create_date')) }),
    });
  },

  addFamily: () => openEntry('addFamily', '添加家属档案', 'html/vip/family'),
  onFamilyClick: (familyData: ServerRecord) =>
    openEntry('editFamily', '修改家属档案', 'html/vip/family', { family_id: text(familyData, 'p1032_id'), familyData }),

  // ------------------------------------------------------------------------------------------ Activities, memorial days

  listOccasions() {
    const activities = panelList({
      at: '.activities',
      row: 'activity',
      service: `${q71}/Q71_Output_SelActivityList`,
      query: { vip_id },
      empty: '暂无活动数据，点击重新获取',
      fields(activity, index) {
        // Worked out once because both the words and their colour class depend on it.
        const hasJoined = number(activity, 'JON') === 1;
        return {
          number: numbered(index),
          kind: number(activity, 'SEL') === 1 ? '选择活动' : '参与活动',
          fond: fondnessOf(text(activity, 'FOND_ORDER')),
          joined: hasJoined ? '已参与' : '未参与',
          joinedClass: hasJoined ? 'success' : '',
        };
      },
    });
    // The activity pages are opened from here but change the data elsewhere; this callback brings
    // the list up to date.
    VekApiUI.addEventCallback('VipActivityChange', activities.reload);
    const days = panelList({
      at: '.days',
      row: 'day',
      service: `${q71}/Q71_Output_VipImportantDay`,
      query: { pageIndex: 0, pageSize: 1000, vip_code: vip_id },
      empty: '暂无数据，点击重新获取',
      fields: (day) => ({ date: dotted(text(day, 'vip_import_date')) }),
    });
    onEntryChange('onAddVipImportantDay', days.reload);
  },

  openActivities: (title: string, content: string) =>
    VekApiUI.openWindow('base', 'clerk_list', { title, content, rightBtnIcon: 'icon-f311', vip_id }),
  toSelectActivity: (): void => page.openActivities('已选择活动', 'html/vip/activity/list_select_activity'),
  toJoinActivity: (): void => page.openActivities('历史参与活动', 'html/vip/activity/list_join_activity'),

  /** Without `importantdayData` the page adds a new day. */
  toAddVipImportantDay(importantdayData?: ServerRecord) {
    // For an existing day both its id and its whole record are handed over. For a new one this is
    // undefined, so no id goes along.
    const known = importantdayData && { importantday_id: text(importantdayData, 'id'), importantdayData };
    openEntry('vip_important_day', '纪念日', 'html/vip/important_day', known);
  },

  // ------------------------------------------------------------------------------------------------------------- SMS

  getVipSmsControll() {
    // The value is first looked up under the given names and then wrapped in a small record,
    // because flag takes a record and a field name. The result is the class that a switch has when
    // it is on.
    const state = (settings: ServerRecord, ...names: string[]) =>
      flag({ value: text(settings, ...names) }, 'value') ? 'checked' : '';
    sms = record({
      at: '.sms',
      row: 'sms',
      service: 'Vek.Mira.API.dll/Vek.Mira.API/Mira_OutPut_VipMsgControl',
      query: aboutMember(),
      empty: '暂无数据，点击重新获取',
      fields: (settings) => ({
        vip_nogetsms: state(settings, 'vip_nogetsms', 'vip_nogetindsms'),
        vip_nogetbricode: state(settings, 'vip_nogetbricode', 'vip_nogetsalesms'),
        vip_nogetusecode: state(settings, 'vip_nogetusecode', 'vip_nogetcodesms'),
      }),
    });
    // As with the lists, the handler is on the container so that it outlives a redraw.
    $('.sms').on('click', '.nodata:not(.failed)', () => void sms.reload());
  },

  /** The server saves all three switches together: the tapped one in its new state, the others as the server has them now. */
  async onSmsControllClick(_: unknown, tapped: HTMLElement) {
    // Both must be read before the reload, which draws the switches anew. Afterwards the tapped
    // element may no longer be in the page, or may show another state.
    const [name, isOn] = [tapped.getAttribute('val')!, !tapped.classList.contains('checked')];
    VekApiUI.loader.show();
    await sms.reload();
    const switches = $('.sms .vek-switch').toArray();
    // With no switches drawn after the reload, the states of the other two are unknown, so nothing
    // is sent.
    if (!switches.length) return;
    const states = Object.fromEntries(switches.map((one) => [one.getAttribute('val')!, one.classList.contains('checked')]));
    // The tapped name comes last in the spread and so replaces the server's state. If the server
    // has on, off, off and the third is tapped, '1', '0' and '1' are sent.
    const sent = Object.entries({ ...states, [name]: isOn }).map(([key, state]) => [key, state ? '1' : '0']);
    const params = { ...aboutMember(), ...Object.fromEntries(sent) };
    await save({ service: 'Vek.Mira.API.dll/Vek.Mira.API/Mira_InPut_VipMsgControl', params, repeatable: true });
    // Loads again whether or not the save succeeded, so the switches show what the server holds
    // and not what was tapped.
    await sms.reload();
  },

  // ----------------------------------------------------------------------------------------------- Levels and coupons

  listHistory() {
    panelList({
      at: '.levels',
      row: 'level',
      service: `${archives}.QueryVipGradeRecordsByVipId`,
      query: { v1: aboutMember() },
      empty: '暂无数据，点击重新获取',
      fields: (change) => ({ date: dotted(text(change, 'op_date')) }),
    });
    panelList({
      at: '.coupons',
      row: 'coupon',
      service: `${q71}/Q71_Output_VipCouponList`,
      pageSize: 15,
      // The list counts pages from 1 and this service from 0, so page 1 is asked for as index 0.
      query: ({ page: wanted, size: pageSize }) => ({ pageIndex: wanted - 1, pageSize, vip_code: vip_id }),
      empty: '暂无数据，点击重新获取',
      fields: describeCoupon,
    });
  },

  onKeyBackCall: () => true,
});
