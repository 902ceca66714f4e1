/*
 * Describes how the stocktake pages are opened for a tour, keyed by page path. A page has one
 * opening or a list of named ones, with a title, parameters and taps. Parameters that need a
 * stocktake are functions of the sample records, which find a bill by its state.
 */
import type { Stocktake } from '../../../backoffice/stock/stocktake/tables/stocktakes';
import type { Openings, Records } from '../../../tools/tour';
import { allRights, stocktakeIn } from './fixture';

/**
 * Gives a function, not parameters: the id is looked up only when the records are passed in.
 */
const bill = (state: Stocktake['state']) => (db: Records) => ({ V_BILL_NO: stocktakeIn(db, state).id, right: allRights });
/**
 * The order counts: `index` is the position plus 1, and `at % 4 > 0` disables positions 1 to 3. So
 * 生成差异 (1) and 删除 (5) stay enabled.
 */
const entries = ['生成差异', '查看差异', '确认差异', '提交', '删除'];

export const openings: Openings = {
  'html/order/inventory/list': [
    { name: 'open', title: '盘点' },
    { name: 'history', title: '盘点', taps: ['盘点历史'] },
    { name: 'filter', title: '盘点', taps: ['盘点历史', '筛选'] },
  ],
  'html/order/inventory/more-ops': {
    params: { btns: entries.map((title, at) => ({ title, index: at + 1, disabled: at % 4 > 0 })) },
  },
  'html/order/inventory/edit_inventory_type': { title: '新增盘点', params: { right: allRights } },
  'html/order/inventory/inventory_add': [
    { name: 'open', title: '新增盘点', params: bill('compared') },
    { name: 'unfolded', title: '新增盘点', params: bill('counting'), taps: ['展开'] },
  ],
  'html/order/inventory/inventory_style_input': {
    // The stocktake needs at least one count, and its first SKU must be among the records, or this
    // throws.
    params(db) {
      const { id, counts } = stocktakeIn(db, 'counting');
      return { p0670_id: id, code: db.skus.find((sku) => sku.id === counts[0]!.skuId)!.styleId };
    },
  },
  'html/order/inventory/scanner_inventory': [
    { name: 'scanner', title: '扫描盘点', params: bill('counting') },
    { name: 'closed', title: '扫描盘点', params: bill('counting'), taps: ['关闭'] },
  ],
  'html/order/inventory/common_check_stock': {
    title: '提示信息',
    params: (db) => ({ V_BILL_NO: stocktakeIn(db, 'confirmed', 1).id }),
  },
  'html/order/inventory/get_diff': {
    title: '未入账的单据',
    params: (db) => ({ p0670_id: stocktakeIn(db, 'counting').id, type: 0 }),
  },
  'html/order/inventory/select_diff': {
    title: '查看差异',
    params: (db) => ({ p0670_id: stocktakeIn(db, 'compared').id }),
  },
  'html/order/inventory/inventory_detail': { title: '盘点单详情', params: bill('counting') },
  'html/order/inventory/inventory_details': { title: '盘点单详情', params: bill('submitted'), taps: ['展开'] },
};
