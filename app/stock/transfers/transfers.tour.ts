/*
 * Describes in which states the tour opens the pages for transfers, receipts and transfer notices.
 * A path leads to one opening or to several named ones, which differ in their parameters or in the
 * taps made after opening. Parameters that depend on data are functions of the records, and the
 * helpers above the table look up suitable records of store 101 for them. Those records have to
 * exist, since a lookup that finds nothing fails as soon as its id is read.
 */
import type { Openings, Records } from '../../../tools/tour';

/**
 * Takes the state first and the records later, so `sent('open')` can stand as `params` itself,
 * while other openings call it in full to add a template.
 */
const sent = (state: string) => (db: Records) => ({
  p0670_id: db.transfers.find((one) => one.fromStoreId === '101' && one.state === state)!.id,
});
const arriving = (db: Records) => ({
  p0670_id: db.transfers.find(({ toStoreId, state }) => toStoreId === '101' && state === 'shipped')!.id,
});
const noticeOf = (db: Records) => db.transferNotices.find(({ storeId }) => storeId === '101')!;
const requested = (kind: string) => (db: Records) => {
  const { id, code } = db.stockRequests.find((one) => one.storeId === '101' && one.kind === kind && one.state === 'submitted')!;
  return { p0670_id: id, bill_id: code };
};
const received = (db: Records) => db.transfers.find(({ toStoreId, state }) => toStoreId === '101' && state === 'received')!.id;

export const openings: Openings = {
  'html/order/allocation/send_list': [
    { name: 'open', title: '调拨发货', edition: 'ruvo' },
    { name: 'history', title: '调拨发货', edition: 'ruvo', taps: ['调拨历史'] },
    { name: 'period', title: '调拨发货', edition: 'ruvo', taps: ['.period'] },
  ],
  'html/order/receive/list': [
    { name: 'open', title: '收货', edition: 'ruvo' },
    { name: 'history', title: '收货', edition: 'ruvo', taps: ['收货历史'] },
  ],
  'html/goods/send_goods': { title: '调拨发货' },
  'html/goods/take_goods': { title: '收货' },
  'html/order/allocation/add': [
    { name: 'new', title: '新增调拨发货单' },
    { name: 'saved', title: '调拨发货单据明细', params: sent('open') },
    { name: 'folded', title: '调拨发货单据明细', params: sent('open'), taps: ['单据信息'] },
  ],
  'html/order/allocation/allocation_style_input': {
    // The style comes from the first SKU with version `1`, and need not be on the chosen transfer.
    params: (db) => ({ ...sent('open')(db), style_id: db.skus.find(({ versionId }) => versionId === '1')!.styleId, decimal: 0 }),
  },
  'html/order/allocation/choose_get_depot': { params: { get_department_id: '102' } },
  'html/order/receive/receive_detail': { title: '收货单据详情', params: arriving },
  'html/order/common/detail': [
    { name: 'sent', title: '调拨发货单据明细', params: (db) => ({ ...sent('received')(db), tmpl: 'allocation_send' }) },
    { name: 'received', title: '收货单据明细', params: (db) => ({ p0670_id: received(db), tmpl: 'receive_history_detail' }) },
    { name: 'direct', title: '单据明细', params: (db) => ({ ...sent('received')(db), tmpl: 'allocation_direct' }) },
    { name: 'notice', title: '单据明细', params: (db) => ({ p0670_id: noticeOf(db).id, tmpl: 'allocation_notify' }) },
    {
      name: 'wanted',
      title: '单据明细',
      params: (db) => ({ ...requested('replenishment')(db), tmpl: 'replenishment_order' }),
    },
    { name: 'returned', title: '单据明细', params: (db) => ({ ...requested('return')(db), tmpl: 'return_order' }) },
  ],
  'html/order/allocation/notify_list': { title: '调货通知' },
  'html/order/allocation/detail': { title: '调货通知', params: (db) => ({ p0670_id: noticeOf(db).id }) },
  'html/order/allocation/action': {
    title: '调货',
    // Adds an open transfer for the notice to the records before the page opens, so each call
    // leaves one more.
    params(db) {
      const notice = noticeOf(db);
      const id = db.newId();
      // The index serves as quantity, so the lines get 0, 1, 2 and so on. The first line alone has
      // a courier.
      const lines = notice.lines.map((line, at) => ({
        id: db.newId(),
        skuId: line.skuId,
        quantity: at,
        difference: 0,
        differenceRemark: '',
        orderLineId: line.id,
        courierName: at ? '' : '顺丰速运',
        courierNo: '',
        remark: '',
      }));
      // The first transfer supplies the fields that aren't set here.
      db.transfers.push({ ...db.transfers[0]!, id, state: 'open', fromStoreId: '101', noticeId: notice.id, lines });
      return { p0670_id: id, full_order_id: notice.channelOrderId };
    },
  },
};
