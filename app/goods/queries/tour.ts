/*
 * Lists ways to open the goods pages, keyed by page path, each with the title, user, edition and
 * parameters it needs and the taps or script to run on it. A page has one opening or an array of
 * named ones. Parameters that must fit the data are functions of the records, built on sku and
 * ids, so that they point at goods that exist there.
 */
import type { Opening, Openings, Records } from '../../../tools/tour';

/** The first SKU on the shelf of the clerk's store, which has been sold before. */
const sku = (db: Records) => {
  // More than 2 free pieces are asked for, so at least 3 are on the shelf. The search runs in
  // stock order, so separate calls on the same records agree on the SKU.
  const { skuId } = db.stock.find(({ storeId, free }) => storeId === '101' && free > 2)!;
  return db.skus.find(({ id }) => id === skuId)!;
};

/**
 * Translates the record's fields into the names the pages expect; styleColorId, for one, becomes
 * stycolver_id. Some openings pass this function itself as params, so it must need nothing but the
 * records.
 */
const ids = (db: Records) => {
  const { styleColorId, styleId, versionId, colorId } = sku(db);
  return { stycolver_id: styleColorId, style_id: styleId, stylever_id: versionId, color_id: colorId };
};

const scope = { checkName: '', cityCodeArray: [], depotIdArray: ['101'], filter_type: 4, depot_state: '0', brand_id: '1' };
const brands = 'com.kelo.app.service.stock.QueryDepotBrandService';
const firstRow = '.style-list-item > .row';
/**
 * Meant to be spread first: what follows it wins, as with user 'office' in place of 'manager'.
 */
const featured: Opening = { title: '商品主推分析', user: 'manager' };

const featuredDetail: Opening = {
  title: '商品主推明细',
  edition: 'tkw',
  user: 'manager',
  params(db) {
    // The period runs from the first of the month to the day of the first bill in the records:
    // 2024-05-17 keeps 2024-05- and gets 01, which gives 2024-05-01.
    const end_date = db.bills[0].soldAt.slice(0, 10);
    return { style_id: sku(db).styleId, beg_date: `${end_date.slice(0, 8)}01`, end_date };
  },
};

export const openings: Openings = {
  'html/style/style_search': [
    { name: 'criteria', title: '查库存', params: { type: 'ch_stock' }, keep: [brands] },
    {
      name: 'typing',
      title: '查价格',
      params: { type: 'ch_price' },
      run: () => {
        // Uses the document, so it has to run inside the page and can take nothing from this
        // module.
        const box = document.querySelector('input')!;
        box.value = 'WTX';
        // Setting value from a script fires no event, so without this the page would not notice
        // the text.
        box.dispatchEvent(new Event('input'));
      },
    },
  ],
  'html/style/style_search_price': { title: '价格搜索结果', params: { querys: { brand_id: '1' } }, taps: [firstRow] },
  'html/style/style_search_stock': [
    {
      name: 'scanned',
      title: '库存搜索结果',
      // Searches by the style but also names one colour of it; both come from the same SKU.
      params: (db) => ({ search_key: sku(db).styleId, stycolver_id: sku(db).styleColorId, querys: { brand_id: '1' } }),
    },
    { name: 'sizes', title: '库存搜索结果', params: { search_type: '1', querys: { brand_id: '1' } } },
  ],
  'html/style/search_filter': { params: { filters: { stock_query: '1', brandGroupSub: '1,2' } } },
  'html/style/inventory_rage': { params: { brand_id: '1', filters: { style_month_code: '4' } } },
  'html/style/clothing_area_stock': { title: '同城库存', params: (db) => ({ clothing_id: sku(db).id }) },
  'html/style/clothing_depot_stock': {
    title: '仓库可配',
    params: (db) => ({ clothing_id: sku(db).id, size_id: sku(db).sizeId, style_id: sku(db).styleColorId }),
    taps: ['[val="10"]'],
  },
  'html/style/sku_area_stock': {
    params: (db) => ({ ...ids(db), depot_id: '101', clothing_id: sku(db).id, color_name: '米白', size_name: 'S' }),
  },
  'html/style/count_num': { title: '盘点', params: ids, taps: ['其他颜色'] },
  'html/style/style_stock_manage': [
    { name: 'sizes', title: '进销存', user: 'manager', params: ids },
    { name: 'course', title: '进销存', user: 'manager', params: ids, run: () => scrollTo(0, document.body.scrollHeight) },
  ],
  'html/style/vip_collection': [
    { name: 'members', title: '为TA收藏', params: ids },
    { name: 'conditions', title: '为TA收藏', params: ids, taps: ['筛选'] },
  ],
  'html/style/style_sales_rank': { title: '销售排行', taps: ['本月', '自定义'] },
  'html/style/smooth_unsalable': { title: '畅平销', user: 'manager', taps: [firstRow] },
  'html/style/smooth_filter': { params: { filters: { discount_beg: '0.5', discount_end: '0.7' } } },
  'html/style/style_new': [
    { name: 'row', title: '新品', taps: [firstRow] },
    { name: 'brands', title: '新品', taps: ['筛选'] },
  ],
  'html/style/style_new_slide': {},
  'html/msg/new_tj': { title: '新品推荐', user: 'manager', params: { filter_condition: 1 }, taps: [firstRow] },
  'html/shop/shop_analysis_list': [
    { ...featured, name: 'store' },
    { ...featured, name: 'office', user: 'office' },
  ],
  'html/presale/shop_analysis_list': { ...featured, edition: 'tkw' },
  'html/shop/shop_analysis_tkw': featuredDetail,
  'html/presale/shop_analysis_tkw': featuredDetail,
  'html/rates/rate_stock_sale': { title: '库存消化率', params: { date_type: '3' }, keep: [brands] },
  'html/rates/rate_class_sale': {
    title: '品类（小类）消化率',
    // The dates span the bills from index 1000 to index 0, which relies on the newest coming first
    // and on there being at least 1001 of them. With fewer, reading soldAt would throw. date_type
    // '4' is the value that goes with dates of one's own.
    params: (db) => ({
      ...scope,
      style_subclass_code: 'TX',
      style_subclass: 'T恤',
      date_type: '4',
      beg_date: db.bills[1000].soldAt.slice(0, 10),
      end_date: db.bills[0].soldAt.slice(0, 10),
    }),
  },
  'html/rates/rate_style_sale': { title: '单款消化率', params: (db) => ({ ...scope, ...ids(db), date_type: '3' }) },
};
