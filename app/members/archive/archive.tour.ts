/*
 * Lists the openings of the member archive's pages, each with a title, parameters and, where
 * needed, actions that bring a certain part into view. Where a page needs a member, its parameters
 * are a function of the records, so that the id comes from the data at hand. A page with several
 * openings gives each a name, and `run` or `taps` makes them differ.
 */
import type { Openings, Records } from '../../../tools/tour';

/** A member who comes often, and of whom clerks have noted much. */
const known = (db: Records) =>
  db.members.find(
    ({ id, storeId, f, nation }) =>
      storeId === '101' && f === 5 && nation && db.memberPhotos.filter(({ memberId }) => memberId === id).length > 3,
  )!.id;

/**
 * If no member matches the search in `known`, reading `id` throws, so the records must hold one
 * with a nation and at least four photos.
 */
const params = (db: Records) => ({ vip_id: known(db) });
const title = '会员专属档案';
/**
 * The full height lies beyond the last scroll position, and the browser stops at the end.
 */
const toEnd = () => scrollTo(0, document.body.scrollHeight);

export const openings: Openings = {
  'html/vip/infos': { title, params },
  'html/vip/infos_vuq': { title, params },
  'html/vip/infos_detail': [
    { name: 'facts', title, params },
    { name: 'family', title, params, run: () => document.querySelector('.album')!.scrollIntoView() },
    { name: 'occasions', title, params, run: () => document.querySelector('.activities')!.scrollIntoView() },
    { name: 'coupons', title, params, run: toEnd },
  ],
  'html/vip/infos_consumption': [
    { name: 'sizes', title, params },
    { name: 'problems', title, params, run: toEnd },
  ],
  'html/vip/infos_consumption_ruvo': { title, params },
  'html/vip/infos_consumption_colourtype': { params: { val: '暖色调；浅肤色；适合大地色' } },
  'html/vip/infos_personality': { title, params },
  'html/vip/multiple_checkbox': {
    params: {
      title: '兴趣爱好',
      checked: ['2'],
      data: ['旅行', '阅读', '瑜伽', '跑步'].map((valueText, at) => ({ value: String(at + 1), valueText })),
    },
  },
  'html/vip/infos_orders': { title: '购买记录', params },
  'html/vip/infos_orders_vuq': { title: '购买记录', params },
  'html/vip/family': [
    { name: 'new', title: '添加家属档案', params },
    {
      name: 'known',
      title: '修改家属档案',
      // The form needs an entry beside the member. A `family_id` makes it a change, and family.ts
      // turns 女 into 2 and the hyphens of the birthday into dots.
      params: (db) => ({
        vip_id: known(db),
        family_id: '1',
        familyData: { related_name: '王小雨', related: '孩子', related_sex: '女', related_birthday: '2016-05-03' },
      }),
    },
  ],
  'html/vip/important_day': { title: '纪念日', params },
  'html/vip/question': { title: '添加问题及解决方案', params },
  'html/vip/mark': [
    { name: 'clothes', title: '会员标签', params },
    { name: 'life', title: '会员标签', params, taps: ['生活'] },
  ],
  'html/vip/photo_detail/photo_list': { title: '会员相册', params },
  'html/vip/photo_detail/photo_browser': {
    from: 'html/vip/photo_detail/photo_list',
    title: '会员相册',
    params,
    taps: ['.photo'],
  },
  'html/vip/activity/list_select_activity': {
    title: '已选择活动',
    params: (db) => ({ vip_id: known(db), rightBtnIcon: 'icon-f311' }),
  },
  'html/vip/activity/list_join_activity': {
    title: '历史参与活动',
    params: (db) => ({ vip_id: known(db), rightBtnIcon: 'icon-f311' }),
  },
  'html/vip/activity/add_select_activity': {
    // The activity in `info` opens the pop-up for editing, with its activity fixed.
    params: (db) => ({ vip_id: known(db), info: { ACTIVITY_ID: '451', ACTIVITY_NAME: '会员沙龙', FOND_ORDER: 2 } }),
  },
  'html/vip/activity/add_join_activity': { params },
};
