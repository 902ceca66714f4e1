/*
 * Tells the tour how to open each page: its title, its parameters and what to tap once it is
 * there. `openings` is keyed by the page's path, and a list under one path shows the same page in
 * several states. Parameters that need an id are functions of `db`, so the id is looked up only
 * when the page is opened. The helpers above the table build the entries that recur.
 */
import type { StockRequest } from '../../../backoffice/stock/requests/tables/requests';
import type { Opening, Openings, Records } from '../../../tools/tour';
import { colorLineOf, drawColorLine, requestOf, shippingOf } from './fixture';

/**
 * Takes the kind and perhaps the state now, and the records later.
 */
const request =
  (...wanted: [StockRequest['kind'], StockRequest['state']?]) =>
  (db: Records) => ({ p0670_id: requestOf(db, ...wanted).id });

/**
 * Without parameters the page starts a new bill; with them it opens an existing one.
 */
const editor = (fresh: string, title: string, params: Opening['params']): Opening[] => [
  { name: 'new', title: fresh },
  { name: 'open', title, params },
];

/** Opens in a request's page, because no page of its own draws lines by colour. */
const colorLine = (kind: 'replenishment' | 'return'): Opening => ({
  from: `html/order/${kind}/detail`,
  title: '申请单明细',
  params: (db) => colorLineOf(db, kind),
  run: drawColorLine,
});

/**
 * Throws when store 101 has no promotion in this state.
 */
const promotion = (state: string) => (db: Records) => ({
  BILL_ID: db.promotionRequests.find((one) => one.state === state && one.storeId === '101')!.id,
});

export const openings: Openings = {
  'html/order/return/sacn_return': { title: '扫描退货', params: (db) => ({ p0670_id: shippingOf(db).id }) },
  'html/sku/apply_add': { title: '批量补货', taps: ['尺码明细'] },
  'html/sku/apply_return': { title: '批量退货', taps: ['尺码明细'] },
  'html/sku/mark': {
    // Goes from the first marked SKU to its style, so the sheet opens for goods that are on the
    // marked list.
    params: (db) => ({ op_type: '1', stycolver_id: db.skus.find(({ id }) => id === db.pendingSkus[0]!.skuId)!.styleColorId }),
  },
  'html/sku/apply_info': {
    title: '返回',
    // The result page reads `id`, so the value is taken out of `p0670_id` and passed under that
    // name.
    params: (db) => ({ id: request('replenishment', 'submitted')(db).p0670_id, op_type: '1' }),
  },
  'html/application/list': { title: '申请单' },
  'html/application/detail': [
    { name: 'open', title: '申请单详情', params: promotion('未提交') },
    { name: 'agreed', title: '申请单详情', params: promotion('已同意') },
  ],
  'html/order/replenishment/list': { title: '补货申请单', params: { rightBtnIcon: 'icon-add' }, taps: ['已提交'] },
  'html/order/return/list': [
    { name: 'approved', title: '退货', params: { rightBtnIcon: 'icon-add' }, taps: ['按审批退货'] },
    { name: 'history', title: '退货', taps: ['申请历史'] },
  ],
  'html/order/allocation/same_area': { title: '同城直调', params: { rightBtnIcon: 'icon-add' }, taps: ['调货历史'] },
  'html/order/replenishment/detail': editor('新增补货申请单', '补货申请单明细', request('replenishment')),
  'html/order/replenishment/tmpl1': { ...colorLine('replenishment'), taps: ['尺码明细'] },
  'html/order/return/tmpl1': colorLine('return'),
  'html/order/return/detail': editor('新增退货申请单', '退货申请单明细', request('return')),
  'html/order/allocation/same_area_detail': editor('同城直调明细', '同城直调明细', (db) => ({
    p0670_id: db.transfers.find(({ fromStoreId, state }) => fromStoreId === '101' && state === 'open')!.id,
  })),
};
