/*
 * Shows a store's direct transfers to other stores in two tabs drawn by `billList`: open bills
 * lead to the editor, while past ones lead to a detail view and carry buttons for linked bills and
 * a phone call. The history tab is filtered by search text, a date range and a bill type. These
 * filters live in `search`, in fields on `VekApiUI` and in the checked chip on the page. A handler
 * first changes its own filter and then reloads the list, whose query reads all three.
 */
import { $, datesOf, definePage, html, onVekOpClick, type ServerRecord, VekApiUI } from 'core';
import { type List, text, today } from 'kit';
import { billList, keysOf, view } from '../../../_billList';

const editor = (params = {}) =>
  VekApiUI.openWindow('base', 'same_area_detail', {
    title: '同城直调明细',
    content: 'html/order/allocation/same_area_detail',
    ...params,
  });

/**
 * The date option for which the user picks the range in the calendar; other options get their
 * dates from `datesOf`.
 */
const ownDays = '4';
/** The code for yesterday, which the calendar and this page's service spell differently. */
const codes: Record<string, string> = { 5: '6' };
/**
 * The string '0' is truthy, so it has to be ruled out by name; without that, a bill with no linked
 * document would get a button that opens nothing useful.
 */
const isKey = (key: string) => Boolean(key) && key !== '0';

let search = '';
let transfers: List<ServerRecord>;

/** What the store sends straight to other stores of its city, and all that it has sent before. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Set before the list is built, because the history query reads the two dates from here. Empty
    // dates stand for no chosen range.
    Object.assign(VekApiUI, { _d_chooseDateType: '0', _d_begdate: '', _d_enddate: '' });
    transfers = billList({
      tabs: {
        同城直调: {
          service: 'B83D',
          query: () => ({ style: '', begdate: '', enddate: '', bill_id: '', get_depot_id: -2 }),
          open: page.toDetail,
        },
        调货历史: {
          service: 'B6FE',
          query: () => ({
            begdate: VekApiUI._d_begdate,
            enddate: VekApiUI._d_enddate,
            style: '',
            bill_id: search,
            bill_type: $('.types .checked').attr('val'),
          }),
          open: page.toDirectOrderCommonDetail,
          actions: (bill) => [
            isKey(text(bill, 'P0670_ID')) &&
              html`<button type="button" class="btn small" tap="toOrderCommonDetailSend">发货单</button>`,
            isKey(text(bill, 'NOTICE_P0670_ID')) &&
              html`<button type="button" class="btn small" tap="toOrderCommonDetailNoty">调货通知</button>`,
            text(bill, 'DEPARTMENT_MOBILE') !== '' &&
              html`<button type="button" class="btn small soft" tap="doPhoneCall"><i class="icon-phone"></i> ${text(bill, 'DEPARTMENT_MOBILE')}</button>`,
          ],
        },
      },
      event: `ReloadAllocation${device.page.window}Refresh`,
      partner: 'GET_DEPARTMENT_NAME',
    });
  },

  onRightBtnClick: () => page.toAdd(),
  toAdd: () => editor(),
  toDetail: (p0670_id: string, bill_id: string) => editor({ p0670_id, bill_id }),
  toDirectOrderCommonDetail: (...bill: [string, string]) => view('replenishment_order_detail', 'allocation_direct', bill),
  toOrderCommonDetailSend: (bill: ServerRecord) => view('allocation_send_detail', 'allocation_send', keysOf(bill)),
  // The notice has a key of its own, so `keysOf` can't be used here: it is paired with the number
  // of the bill it belongs to.
  toOrderCommonDetailNoty(bill: ServerRecord) {
    view('allocation_notify_detail', 'allocation_notify', [text(bill, 'NOTICE_P0670_ID'), text(bill, 'BILL_ID')]);
  },
  // The number is read back from the button's label, so the label may hold no text besides the
  // number. The trim removes the space after the icon.
  doPhoneCall: (_: unknown, button: HTMLElement) => void device.phone.call($(button).text().trim()),

  // Takes a string from the caller, or else what stands in the box. The type check matters because
  // a caller may pass nothing, as `onBillDateClick` does, or something that isn't text.
  doSearch(typed?: unknown) {
    const box = $('.input-con .ipt');
    search = String(typeof typed === 'string' ? typed : box.val()).trim();
    box.val(search).trigger('input');
    transfers.reload();
  },

  async onBillDateClick(_: unknown, option: HTMLElement) {
    const val = option.getAttribute('val')!;
    // An option of '5' becomes '6' here, while '1' has no entry and stays '1'.
    const type = codes[val] ?? val;
    let { start, end } = { start: '', end: '', ...datesOf(type, true) };
    if (type === ownDays) {
      const [range_start, range_end] = [VekApiUI._d_begdate, VekApiUI._d_enddate];
      const answer = await VekApiUI.showDateChoose({ range: '1', range_start, range_end });
      // A dismissed calendar ends here, before the chip is marked or any date stored, so the
      // earlier filter stays whole.
      if (!answer?.start || !answer.end) return;
      ({ start, end } = answer);
    }
    onVekOpClick(option);
    // This compares text, which follows the calendar only if both dates are written year first
    // with padded numbers. An empty end sorts before any date and so stays empty.
    if (end > today()) end = today();
    Object.assign(VekApiUI, { _d_chooseDateType: type, _d_begdate: start, _d_enddate: end });
    $('.range').text(type === ownDays ? `${start} 至 ${end}` : '');
    page.doSearch();
  },

  closeFilter: () => void $('.input-con .slide-ico.dw').trigger('click'),

  onBillTypeClick(_: unknown, option: HTMLElement) {
    onVekOpClick(option);
    transfers.reload();
  },
});
