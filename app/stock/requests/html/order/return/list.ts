/*
 * Lists a store's returns in three tabs: requests, approved returns waiting to be shipped, and
 * history. Approved returns can be scanned, which has the server make a shipping bill and opens it
 * in a new window, or closed for good. The type chips on the page serve twice, as the filter for
 * the history tab and as the source of the type names shown on the bills.
 */
import { $, definePage, html, onVekOpClick, type ServerRecord, VekApiUI } from 'core';
import { type List, save, text } from 'kit';
import { billList, keysOf, view } from '../../../_billList';
import { openQuery, paging } from '../../../_returns';
import { ownStore } from '../../../_user';

const editor = (title: string, params = {}) =>
  VekApiUI.openWindow('base', 'return_detail', { title, content: 'html/order/return/detail', ...params });

const chosenType = () => $('.types .checked').attr('val');
/**
 * Builds a lookup from the chips: a chip with `val` '1' and the text 'A' gives { 1: 'A' }.
 */
const typeNames = () =>
  Object.fromEntries(
    $('.types .vek-op')
      .get()
      .map((chip) => [chip.getAttribute('val'), chip.textContent]),
  );

let returns: List<ServerRecord>;

/** What the store sends back to its warehouses: asked for, approved and shipped, done. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Read once, before the list exists, because `fields` needs the names for every bill it draws.
    const names = typeNames();
    returns = billList({
      tabs: {
        退货申请: { service: 'B7VS', query: openQuery, open: page.toDetail },
        按审批退货: {
          service: 'B7YX',
          query: paging,
          open: page.toSQOrderCommonDetail,
          // Scanning is offered until the bill's state says it has been shipped; closing is
          // offered in any state.
          actions: (bill) => [
            text(bill, 'STATE_NAME') !== '已发货' &&
              html`<button type="button" class="btn soft small" tap="toScanReturn">扫描退货</button>`,
            html`<button type="button" class="btn small" tap="returnOver">结案</button>`,
          ],
        },
        申请历史: {
          service: 'B668',
          // Spreading an empty or undefined type adds no key, so without a chosen type the request
          // carries no `bill_type` at all.
          query: (asked) => ({ ...paging(asked), bill_over: '-2', ...(chosenType() && { bill_type: chosenType() }) }),
          open: page.toTSOrderCommonDetail,
        },
      },
      event: 'ReloadReturnOrders',
      partner: 'GET_DEPARTMENT_NAME',
      // A type that has no chip on the page gives an undefined name.
      fields: (bill) => ({ type: names[text(bill, 'BILL_TYPE')] }),
    });
  },

  onRightBtnClick: () => editor('新增退货申请单'),
  toDetail: (p0670_id: string, bill_id: string) => editor('退货申请单明细', { p0670_id, bill_id }),
  toSQOrderCommonDetail: (...bill: [string, string]) => view('return_order_detail', 'return_order_sq', bill),
  toTSOrderCommonDetail: (...bill: [string, string]) => view('return_order_detail', 'return_order', bill),

  onBillTypeClick(_: unknown, option: HTMLElement) {
    onVekOpClick(option);
    returns.reload();
  },

  /** The server makes the bill on which the approved goods leave the store. */
  async toScanReturn(bill: ServerRecord) {
    const failed = '获取发货单失败';
    const params = { p0670_id: keysOf(bill)[0], depot_id: ownStore() };
    const unsure = () => VekApiUI.showToast('没有收到答复，请重试');
    // The call is marked repeatable, and if no answer comes the user is asked to try again.
    const made = await save({ service: 'B616', params, failed, repeatable: true, unsure });
    if (!made) return;
    // This is the key of the bill the server has just made, not that of the approved return. An
    // answer without it can't be opened, so its message is shown instead.
    const p0670_id = text(made.data, 'V_BILL_NO');
    if (!p0670_id) return void VekApiUI.showToast(made.msg || failed);
    VekApiUI.openWindow('base', 'sacn_return', { title: '扫描退货', content: 'html/order/return/sacn_return', p0670_id });
  },

  async returnOver(bill: ServerRecord) {
    const [p0670_id] = keysOf(bill);
    // A bill without a key is dropped before the question is asked.
    if (!p0670_id) return;
    const isClosed = await save({
      service: 'B7YS',
      params: { p0670_id, depot_id: ownStore() },
      confirm: '结案后不能撤回，确定要结案？',
      failed: '单据结案失败',
    });
    // A declined question or a failed request leaves the list as it is.
    if (isClosed) returns.refresh();
  },
});
