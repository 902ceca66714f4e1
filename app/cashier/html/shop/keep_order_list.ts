/*
 * Pages through a store's parked bills and loads one of them back into the cart on request. Each
 * loaded page of bills starts a separate read of the goods of each bill; the result is kept beside
 * the bill and its row is redrawn. Rows therefore appear first without goods and fill in as the
 * answers arrive. Taking a bill back closes the page and tells the opener by an event.
 */
import { definePage, getTemplateHtml, type ServerRecord, VekApiUI } from 'core';
import { type List, list, money, request, save, text } from 'kit';
import { depot_id, readLines } from '../../_sale';

const idOf = (bill: ServerRecord) => text(bill, 'BILL_ID', 'billId');
/** The lines of each bill that the clerk has opened, or why they could not be read. */
const goods = new WeakMap<ServerRecord, ServerRecord[] | string>();
let bills: List<ServerRecord>;

const withPrice = (line: ServerRecord) => ({ ...line, price: money(text(line, 'BILLSUB_SPRICE')) });

function fields(bill: ServerRecord) {
  // Undefined until the lines were read: the row then shows no goods, and neither the empty nor
  // the failed state.
  const lines = goods.get(bill);
  return {
    id: idOf(bill),
    remark: text(bill, 'BILL_KEEP_REMARK', 'billKeepRemark'),
    mobile: text(bill, 'BILL_KEEP_SIGN', 'billKeepSign'),
    goods: getTemplateHtml(VekApiUI.getTemplateByID('line'), Array.isArray(lines) ? lines.map(withPrice) : []),
    isEmpty: Array.isArray(lines) && !lines.length,
    hasFailed: typeof lines === 'string',
  };
}

/** The bills that wait for the store's counter. The clerk can take one of them back into the cart. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    bills = list({
      at: '.bills',
      pageSize: 10,
      // Pages count from 1, so page 2 with size 10 makes queryBills ask from start 10 to end 20.
      query: ({ page: index, size }) => ({ index, size }),
      async service({ index, size }) {
        const result = await page.queryBills(index, size);
        return { ...result, msg: result.msg || '获取挂单列表失败' };
      },
      fields,
      empty: '暂无挂单列表',
      loaded: ({ rows }) => rows.forEach(page.loadGoods),
    });
  },

  queryBills: (index: number, size: number) =>
    request('B482', { depot_id, bill_id: '', searchstr: '', style: '', start: (index - 1) * size, end: index * size }),

  async loadGoods(bill: ServerRecord) {
    // The result is tied to the record object, not to the bill's id, so a new record for the same
    // bill starts without goods.
    goods.set(bill, await readLines(idOf(bill)));
    // Nothing in the bill itself changes; the update only makes fields run again with the stored
    // lines.
    bills.update(bill, {});
  },

  async deleKeepOrder(bill: ServerRecord) {
    const bill_id = idOf(bill);
    // Without an id no request is sent.
    if (!bill_id) return;
    const isBack = await save({
      service: 'miraBillsCheckoutService.CheckOutUpdateLoadKeep',
      params: { v1: { depot_id, bill_id } },
      done: '取单成功',
      failed: '取单失败',
      close: true,
    });
    // The event goes out only after success, so a failed attempt doesn't make the opener act on a
    // bill it didn't get.
    if (isBack) VekApiUI.sendEvent('onGetKeepOrder');
  },
});
