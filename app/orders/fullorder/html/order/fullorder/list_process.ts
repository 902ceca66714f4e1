/*
 * Shows the store's pick orders page by page and runs the actions that the server allows on them.
 * `orderFields` turns a record into what a row shows, `act` opens the page of an action and reads
 * the list anew when it answers, and accepting is saved from here without a page. A redrawn row
 * starts again with "…" as its stock, so `showStocks` has to follow an `orders.update`. The stock
 * figures are shared by all rows until the first page is loaded again.
 */
import { definePage, html, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type List, number, rowsOf, save, stateLook, text } from 'kit';
import { goodsRow, yuan } from '../../../../_goods';
import { ownStore } from '../../../../_user';
import { pickOrders } from '../../../_pickOrders';
import { ofPickOrder, orderChanged } from '../../../_services';
import { forgetStocks, retryStock, showStocks } from '../../../_stock';

let orders: List<ServerRecord>;

const idOf = (order: ServerRecord) => text(order, 'PICKSUB_ID');

const lineOf = (line: ServerRecord) =>
  goodsRow(
    line,
    html`<div class="row-line"><span>可用 ${number(line, 'STOCK_NUM')}</span><span>库存 <b class="stock" clothing_id="${text(line, 'CLOTHING_ID')}">…</b></span></div>`,
  );

/** The back office says for each order what may be done with it. */
function orderFields(order: ServerRecord): ServerRecord {
  // Nothing but the text '1' allows an action. An order with `IS_CHECK: 1` and `IS_SEND: 'true'`
  // gets the button for checking, but not the one for sending.
  const may = (name: string) => text(order, name) === '1';
  return {
    code: text(order, 'ORDER_CODE', 'PICKSUB_ID'),
    look: stateLook(text(order, 'STATE_NAME')),
    remark: text(order, 'BILL_ORDER_REMARK', 'bill_client_remark'),
    lines: html`${rowsOf(Vek.getVal(order, 'SUBLIST', '1')).map(lineOf)}`,
    sum: yuan(order, 'sumprice'),
    mayAccept: may('IS_ACCPET'),
    mayPrintOrder: may('IS_PRINTORDER'),
    mayPrintWaybill: may('IS_PRINTKD'),
    mayCheck: may('IS_CHECK'),
    maySend: may('IS_SEND'),
    mayReject: may('IS_REJECT'),
    mayReturn: may('IS_RETUTNKF'),
    mayChangeCourier: may('ALLOW_EDITLOGISTICS'),
  };
}

/** Opens the page of an action. An answer means that the order has changed. */
async function act(order: ServerRecord, event: string, params: ServerRecord): Promise<void> {
  const picksub_id = idOf(order);
  if (!picksub_id) return;
  // The event name ends in the order's id, so that the answer for one order isn't taken for that
  // of another.
  const answer = await VekApiUI.ask({
    url: 'base',
    inWindow: true,
    eventName: event + picksub_id,
    params: { ...params, picksub_id },
  });
  if (answer !== undefined) orders.refresh();
}

const handBack = (order: ServerRecord, title: string) =>
  act(order, 'onRejectOrReturn_', { title, content: 'html/order/fullorder/order_reject' });

/** The orders from other channels that the store has to pick and send. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback(orderChanged, () => orders.refresh());
    orders = list({
      service: pickOrders.service,
      pageSize: pickOrders.pageSize,
      query({ page: wanted }) {
        // The page of a single order may have led here. It is closed, because its state may be out of date.
        if (wanted === 1) setTimeout(() => device.windows.close('full_order_detail'));
        // The list counts from 1, so its page 1 is asked for as `pageIndex` 0.
        return pickOrders.query(wanted);
      },
      fields: orderFields,
      loaded({ page: drawn }) {
        // Page 1 means that the list starts anew, so the stock is asked for again. Later pages
        // keep the figures, and a SKU that was on page 1 costs no second request.
        if (drawn === 1) forgetStocks();
        showStocks();
      },
    });
  },

  retryStock,

  async onOrderAccpet(order: ServerRecord) {
    const params = { picksub_id: idOf(order) };
    if (!params.picksub_id) return void VekApiUI.showToast('请选择需要接单的单据');
    const service = `${ofPickOrder}/EC_Upd_DepotPickAccpet`;
    if (!(await save({ service, params, confirm: '确定要接此订单吗？', failed: '接单失败' }))) return;
    // The button for accepting goes at once, without waiting for the second request below.
    orders.update(order, { IS_ACCPET: '0' });
    showStocks();
    const printing = { service: `${ofPickOrder}/EC_Upd_DepotPickPrintOrder`, params, failed: '更新订单信息失败' };
    // If this second request fails, the order is still accepted, and the row stays as updated
    // above.
    if (await save({ ...printing, repeatable: true })) orders.reload();
  },

  onOrderCheck: (order: ServerRecord) =>
    act(order, 'onOrderCheck_', { title: '验货', content: 'html/order/fullorder/order_check', order }),
  onOrderReject: (order: ServerRecord) => handBack(order, '驳回'),
  onOrderRetutnkf: (order: ServerRecord) => handBack(order, '退回客服'),

  async onOrderSend(order: ServerRecord) {
    if (!idOf(order)) return;
    const name = 'select_fullorder_logistics';
    const sent = await VekApiUI.ask({
      url: 'html/order/fullorder/order_deliver_self',
      name,
      eventName: `${name}_onGlobalEvent_Validation`,
      params: { title: '填写发货信息', department_id: ownStore(), picksub_id: idOf(order), order },
    });
    // A dialog that was left without sending gives no object, and the row keeps its actions.
    if (!Vek.isObject(sent)) return;
    // The new list may take long to come. Until then it must not offer these actions again.
    orders.update(order, { IS_SEND: '0', IS_RETUTNKF: '0' });
    showStocks();
    orders.refresh();
  },
});
