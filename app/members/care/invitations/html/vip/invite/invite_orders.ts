/*
 * Lists the orders that followed invitations, within the clerk, store and period given by the
 * opener. Each order is drawn with its own lines nested inside: `lineFields` prepares them and the
 * `#line` template turns them into markup. A search reloads the list, and a tap opens the order's
 * detail.
 */
import { $, definePage, getTemplateHtml, html, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type List, money, number, rowsOf, text } from 'kit';
import { showSearched } from '../../../../_search';
import { clerkId, departmentId, path, periodOf } from '../../../_invitations';

let orders: List<ServerRecord>;

function lineFields(line: ServerRecord): ServerRecord {
  return { ...line, sum: money(number(line, 'orderSubSsum')), rate: number(line, 'orderSubRate') };
}

/** What members have bought after they were invited. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const template = $('#line').html();
    // `doSearch` reloads through this variable, so it has to be set before a search can run.
    orders = list({
      service: `${path}/page/query/bill`,
      pageSize: 15,
      // The keyword is trimmed and put in capitals, so " ab12" is sent as "AB12".
      query: ({ page: pageIndex, size: pageSize, search }) => ({
        pageIndex,
        pageSize,
        departmentId,
        clerkId,
        keyword: search.trim().toUpperCase(),
        ...periodOf(device.page.params),
      }),
      fields(order) {
        // "2030-05-01 10:20:30" becomes the day above the time; without a space the time stays
        // empty.
        const [day = '', time = ''] = text(order, 'orderSetdate').split(' ');
        return {
          soldAt: html`${day}<br>${time}`,
          lines: getTemplateHtml(template, rowsOf(Vek.getVal(order, 'subList', '1')).map(lineFields)),
          due: money(number(order, 'orderSsums')),
          paid: money(number(order, 'orderFsums')),
        };
      },
    });
  },

  doSearch(typed?: string) {
    showSearched(typed, true);
    orders.reload();
  },

  toDetail(order: ServerRecord) {
    const [order_id, order_code] = [text(order, 'orderId'), text(order, 'orderCode')];
    if (!order_id || !order_code) return;
    VekApiUI.openWindow('base', 'order_detail', {
      title: '零售单详情',
      content: 'html/order/retail/detail',
      order_id,
      order_code,
      bill_type: text(order, 'billType'),
      order_fsums: text(order, 'orderFsums'),
    });
  },
});
