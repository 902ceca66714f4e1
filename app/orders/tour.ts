/*
 * Describes how to open the pages of the orders area with sample data: title, parameters and,
 * where needed, taps or another page to start from. Parameters that depend on the data are
 * functions of `db`, so they take their ids from its records instead of fixed texts. A page with
 * several situations has a list of openings, told apart by name. The small helpers build entries
 * that recur, and `editor` also adds a draft to the data.
 */
import { currentBill } from '../../backoffice/cashier/bills/open';
import { lineToGiveOut, newDraft } from '../../backoffice/orders/returning';
import { day } from '../../backoffice/server/days';
import type { Opening, Openings, Records } from '../../tools/tour';
import { clerkOf, dealsOf, pickOrder, saleOfTwo } from './fixture';

/**
 * The state serves both as the opening's name and as the key for pickOrder. Its type is taken from
 * pickOrder, so a state unknown there doesn't compile.
 */
const subOrder = (title: string, state: Parameters<typeof pickOrder>[1]): Opening => ({
  name: state,
  title,
  params: (db) => ({ billsub_id: pickOrder(db, state).subOrderId }),
});

const editor = (title: string, op_type: number): Opening => ({
  title,
  // Prepares the draft as a side effect of asking for the parameters, so each call pushes another
  // one.
  params(db) {
    const sold = saleOfTwo(db);
    const draft = newDraft(db, sold, String(op_type), clerkOf(db).id);
    const [line] = draft.lines;
    // A negative quantity is taken back, a positive one given out. With op_type 0 the draft's
    // first line is -1 and nothing is added; with 3 a line of the same skuId with +1 joins it.
    line.quantity = -1;
    if (op_type) draft.lines.push({ ...lineToGiveOut(db, draft, line.skuId), quantity: 1 });
    db.returnDrafts.push(draft);
    // Both p0670_id and oldbill_id name the sale that is returned, while bill_id is the current
    // bill and not the draft.
    return { p0670_id: sold.id, oldbill_id: sold.id, bill_id: currentBill(db, '101', 0).id, op_type };
  },
});

/**
 * Takes the state first and gives back the function that reads `db`. The data must hold a receipt
 * in each of the two states, or reading its id throws.
 */
const receipt = (isSubmitted: boolean) => (db: Records) => ({
  p0670_id: db.receipts.find((one) => one.isSubmitted === isSubmitted)!.id,
});

/**
 * `at` is a place in the list from dealsOf, so a change in the order of that list changes which
 * deal an opening shows.
 */
const deal = (name: string, at: number): Opening => ({
  name,
  title: '零售单详情',
  params: (db) => ({ bill_id: dealsOf(db)[at].id, photoshow_id: dealsOf(db)[at].photoShowId }),
});

const pickList = { title: '全渠道订单中心' };
/**
 * Openings built on this start at the pick list and reach the dialog through their taps.
 */
const sendDialog = { ...pickList, from: 'html/order/fullorder/list_process' };

export const openings: Openings = {
  'html/order/center': { title: '单据中心' },
  'html/order/retail/list': [
    { name: 'mine', title: '零售单' },
    { name: 'store', title: '零售单', taps: ['本店', '本周', '自定义'] },
    { name: 'menu', title: '零售单', taps: ['.rig-btn'] },
  ],
  'html/order/retail/detail': {
    title: '零售单详情',
    params(db) {
      // The bill's code isn't taken from the deal, so the bill is looked up by the deal's id.
      // Index 5 needs at least six deals.
      const { id, code } = db.bills.find((bill) => bill.id === dealsOf(db)[5].id)!;
      return { order_id: id, order_code: code };
    },
  },
  'html/depot/shop_analysis': {
    title: '销售单数明细',
    // `date` holds the same two days as strday and benday, joined by a comma.
    params: (db) => ({
      userId: clerkOf(db).id,
      orderType: '0',
      day: '3',
      date: `${day(-6)},${day()}`,
      strday: day(-6),
      benday: day(),
    }),
  },
  'html/order/logistics_tracking': {
    title: '物流追踪',
    params: {
      logistics_name: '顺丰',
      logistics_no: 'SF138204917265',
      linkinfo: { link_name: '林晓雯', link_tel: '13805712266', link_addr: '浙江省宁波市鄞州区中兴路218号3幢602室' },
    },
  },
  'html/order/retail/receipt': [
    { name: 'week', title: '上传小票', params: { date_type: '2' } },
    { name: 'dates', title: '上传小票', taps: ['.rig-btn'] },
  ],
  'html/order/retail/receipt_edit': { title: '上传小票', params: receipt(false) },
  'html/order/retail/receipt_detail': { title: '上传小票详情', params: receipt(true) },

  'html/order/fullorder/list_process': pickList,
  'html/order/fullorder/detail': [
    subOrder('订单详情', 'toAccept'),
    subOrder('订单详情', 'toShip'),
    subOrder('订单详情', 'rejected'),
  ],
  'html/order/fullorder/order_accept': subOrder('扫描-接单', 'toAccept'),
  'html/order/fullorder/order_deliver': subOrder('扫描-发货', 'toShip'),
  'html/order/fullorder/order_check': { title: '验货', params: (db) => ({ picksub_id: pickOrder(db, 'toPick').id, order: {} }) },
  'html/order/fullorder/order_reject': { title: '驳回', params: (db) => ({ picksub_id: pickOrder(db, 'toAccept').id }) },
  'html/order/fullorder/order_deliver_self': [
    { ...sendDialog, name: 'courier', taps: ['[tap="onOrderSend"]'] },
    { ...sendDialog, name: 'pickup', taps: ['[tap="onOrderSend"]', '发货方式', '顾客自提'] },
  ],
  'html/order/fullorder/order_deliver_logistics': {
    // Renames the fields of couriers and clerk to those that the page is given as parameters.
    params: (db) => ({
      logistics: db.couriers.map(({ id, name }) => ({ DEPARTMENT_USER_ID: id, DEPARTMENT_NAME: name })),
      clerks: [{ CLERK_ID: clerkOf(db).id, CLERK_NAME: clerkOf(db).name }],
    }),
  },

  'html/order/customer/order_list': { title: '退换货', taps: ['[tap="toggleLines"]'] },
  'html/order/customer/return': editor('退货', 0),
  'html/order/customer/exchange': editor('同款换货', 3),

  'html/order/share/list': { title: '分享成交跟踪' },
  'html/order/share/detail': [deal('waiting', 0), { ...deal('shipped', 4), taps: ['收货信息', '单据信息'] }],
  'html/order/share/logistics': { title: '处理', params: (db) => ({ bill_id: dealsOf(db)[0].id }) },
  'html/order/share/logistics_info': {
    from: 'html/order/share/detail',
    ...deal('shipped', 3),
    taps: ['处理信息'],
  },
};
