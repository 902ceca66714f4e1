/*
 * Lists the members behind one row of the analysis, using the parameters that the page was opened
 * with. `showBehind` gets functions that build each request, and `order` is mixed into them.
 * Choosing another order replaces `order` and refreshes the list, which then asks with the new
 * values.
 */
import { definePage, getParameter, VekApi } from 'core';
import { sortBar } from 'kit';
import { askOrders } from '../../../shared/order';
import { memberList } from '../../../list/_memberList';
import { showBehind } from '../../_behind';

let order = { order_by: '0', order_type: '1' };

/** The members behind a kind of card in the analysis. */
export const page = definePage({
  ready() {
    const given = (name: string) => getParameter(name) ?? '';
    showBehind({
      service: 'keloBrelService.service.vipCard.QueryPosVipAnalysisService',
      paging: (pageindex, pagesize) => ({ pageindex, pagesize }),
      query: (vip_query_search) => ({
        user_id: VekApi.getLoginUser().USERID,
        depot_id: given('depot_id'),
        data_type: given('data_type') || '0',
        beg_date: given('beg_date'),
        end_date: given('end_date'),
        vip_type: given('vip_type'),
        vip_query_search,
        vip_type_id: given('vip_type_id'),
        ...order,
        // The server may need long for a long period.
        timeout: 0,
      }),
    });
    // The list doesn't wait for the orders. If none are offered, no sort bar is drawn and the
    // initial `order` stays in force.
    void page.drawOrders();
  },

  async drawOrders() {
    const options = await askOrders();
    if (!options.length) return;
    sortBar({
      heads: Object.fromEntries(options.map(({ name, code }) => [name, code])),
      by: order.order_by,
      changed(chosen) {
        order = chosen;
        memberList.refresh();
      },
    });
  },
});
