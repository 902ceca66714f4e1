/*
 * Lists by address how the goods pages are to be opened for the tour: title, user, edition,
 * parameters and the taps that follow. Parameters are functions of the demo records, so ids are
 * looked up when a page is opened and not written down here. The detail, its matches and the pages
 * for writing share one style colour through `goodsOf`.
 */
import type { Openings, Records } from '../../../tools/tour';

/** A style colour that the clerk's store carries, with a video, other colours, matches and notes. */
const goodsOf = (db: Records) => db.styleColors.find(({ styleId }) => styleId === db.styles[4].id)!;

/**
 * One set serves several pages and holds more than some need: the tests open the detail with
 * `stycolver_id` alone.
 */
function ids(db: Records) {
  const { id, styleId, colorId, versionId } = goodsOf(db);
  return { stycolver_id: id, style_id: styleId, color_id: colorId, stylever_id: versionId, depot_id: '101' };
}

/**
 * The style's id and name appear both inside `style` and beside it, and have to agree, so both
 * come from the same records.
 */
function sku(db: Records) {
  const { styleId, colorId, picture } = goodsOf(db);
  // The same index as in `goodsOf`; change the two together, or name and price would belong to
  // another style.
  const { name, tagPrice } = db.styles[4];
  return {
    style: { style_id: styleId, style_name: name, style_jprice: tagPrice, imgList: [{ color_id: colorId, image: picture }] },
    style_id: styleId,
    style_name: name,
    color_id: colorId,
    color_name: db.colors.find(({ id }) => id === colorId)!.name,
    size_id: '03',
    size_name: 'M',
    depot_id: '101',
    department_id: '101',
    department_user_id: 'HZ01',
  };
}

/**
 * `ids` is passed uncalled, since the records are not at hand when this module loads.
 */
const detail = { title: '商品详情', params: ids };
const keep = ['Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_StyleColorListDetail'];

/**
 * An address has one opening or a list of them. In a list the first goes without a name, and the
 * further ones are told apart by theirs.
 */
export const openings: Openings = {
  'html/index_style': [{ title: '商品' }, { name: 'opened', title: '商品', taps: ['.row'] }],
  'html/index_style_tkw': [
    { title: '商品' },
    { name: 'featured', title: '商品', user: 'manager', taps: ['本日主推款'] },
    { name: 'choosing', title: '商品', user: 'manager', taps: ['批量设置', '.row'] },
    { name: 'office', title: '商品', user: 'office' },
  ],
  'html/style/style': [
    { ...detail, keep },
    { name: 'colors', ...detail, keep, taps: ['其他颜色'] },
    { name: 'reviews', ...detail, keep, taps: ['商品属性', '商品评价'] },
    { name: 'dral', ...detail, keep, edition: 'dral', taps: ['商品属性'] },
  ],
  'html/style/style_tkw': detail,
  'html/style/style_allots': { title: '搭配款式', params: ids, keep },
  'html/style/add_strength': { title: '找亮点', params: ids },
  'html/style/add_comment': { title: '商品评论', params: ids },
  'html/popover/choose_sku': { params: sku },
  'html/popover/dealer_depot_stock': { title: '零售公司库存详情', edition: 'tkw', params: sku },
  'html/style/style_fitting': [{ title: '试穿登记' }, { name: 'tea', title: '试茶登记', edition: 'ruvo' }],
  'html/style/style_fitting_feedback': { from: 'html/style/style_fitting', title: '试穿登记', taps: ['反馈'] },
  'html/style/style_analysis': [{ title: '试穿分析' }, { name: 'month', title: '试穿分析', taps: ['本月'] }],
  'html/style/style_grade': {
    title: '商品评分',
    // This page takes the style colour as a record with upper-case fields, so `ids` can't serve
    // here.
    params: (db) => ({ style_info: { STYCOLVER_ID: goodsOf(db).id, STYLE_NAME: db.styles[4].name } }),
  },
};
