/*
 * Lists the store's bills by the state of their receipt photos and opens the page that fits a
 * bill's state. The tabs, the period and the search together form the query, and the tab's type is
 * kept in `selectType` between queries. The query for the first page also loads the numbers on the
 * tabs, for the same period.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { Header, list, type List, shortTime, text, today } from 'kit';
import { yuan } from '../../../../_goods';
import { countedTabs } from '../../../../_tabs';
import { ownStore } from '../../../../_user';
import { tickets } from '../../../_receipt';

const param = (name: string) => text(device.page.params, name);

const states = {
  none: { state: 0, stateText: '上传小票', personText: '', look: 'accent' },
  submitted: { state: 1, stateText: '已提交', personText: '提交: ', look: 'success' },
  uploaded: { state: 2, stateText: '待提交', personText: '上传人: ', look: 'waiting' },
};

/**
 * State "1" is submitted. State "0" counts as uploaded only when a user's name stands with it;
 * without one, or with another state, there is no receipt yet. The shared objects themselves are
 * returned, so callers may compare them with ===.
 */
function stateOf(bill: ServerRecord) {
  if (text(bill, 'state') === '1') return states.submitted;
  return text(bill, 'state') === '0' && text(bill, 'user_name') ? states.uploaded : states.none;
}

let bills: List<ServerRecord> | undefined;
let selectType = '';

/** The store's bills, with the state of their receipts' photos. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    Header.setPeriod(param('date_type'), param('beg_date'), param('end_date'));
    const counts = { 全部: 'count1', 待提交: 'count2', 已提交: 'count3' };
    // The type has to be set before the reload, since the query reads it.
    const loadCounts = countedTabs(`${tickets}.QueryTicketCountService`, counts, (type) => {
      selectType = type;
      bills?.reload();
    });
    bills = list({
      service: `${tickets}.QueryTicketDataService`,
      pageSize: 10,
      query({ page: pageindex, size: pagesize, dates, search: searchKey }) {
        const period = { depot_id: ownStore(), start_date: `${dates.start} 00:00:00`, end_date: `${dates.end} 23:59:59` };
        // The counts depend on store and period but not on the page, so later pages don't ask
        // again.
        if (pageindex === 1) void loadCounts(period);
        return { pageindex, pagesize, ...period, selectType, searchKey };
      },
      fields: (bill) => ({
        ...stateOf(bill),
        order_setdate: shortTime(text(bill, 'order_setdate')),
        paid: yuan(bill, 'order_fsums'),
      }),
    });
  },

  onRightBtnClick: () => Header.choosePeriod({ date: VekApiUI._d_begdate, enddate: today() }),

  async toUploadTicket(bill: ServerRecord) {
    const params = { p0670_id: text(bill, 'p0670_id'), state: String(stateOf(bill).state) };
    if (!params.p0670_id) return;
    // A submitted receipt opens its detail page and expects no answer. The other two states go to
    // the edit page with "0" or "2".
    if (stateOf(bill) === states.submitted) {
      const content = 'html/order/retail/receipt_detail';
      return VekApiUI.openWindow('base', 'retail_receipt_detail', { title: '上传小票详情', content, ...params });
    }
    const answer = await VekApiUI.ask({
      url: 'base',
      name: 'retail_receipt_edit',
      inWindow: true,
      eventName: 'onRetailReceiptUpload',
      params: { title: '上传小票', content: 'html/order/retail/receipt_edit', ...params },
    });
    // No answer means that nothing was uploaded, so the list stays as it is.
    if (answer !== undefined) void bills?.refresh();
  },
});
