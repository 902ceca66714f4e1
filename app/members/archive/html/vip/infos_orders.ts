/*
 * Lists a member's purchases ten at a time, grouped under their days, and opens the plan that
 * belongs to a bill. The member's id comes from the page parameters, and the clerk's department
 * goes along with each query.
 */
import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, rowsOf, text } from 'kit';
import { describePurchase, groupByDay } from '../../../shared/purchases';

const { vip_id } = device.page.params;
const date = 'bill_create_date';

/** What a member has bought, day by day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.drawPurchases();
  },

  drawPurchases() {
    const depot_id = VekApi.getLoginUser().DEPARTID;
    list({
      service: 'keloBrelService.service.vip.ShoppingRecordQueryService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, vip_id, depot_id }),
      // Bills without a creation date are dropped, since the grouping below has no day to put them
      // under.
      rows: (result) => rowsOf(result).filter((bill) => text(bill, date)),
      fields: (bill) => describePurchase(bill),
      loaded: ({ list: place }) => groupByDay(place, date),
    });
  },

  toPlan(bill: ServerRecord) {
    const plan_id = text(bill, 'plan_id');
    // A bill without a plan gets only a message, as there is no id to open the next page with.
    if (!plan_id) return void VekApiUI.showToast('当前单号暂无关联返单计划');
    VekApiUI.openWindow('base', 'order_plan', { title: '返单计划详情', content: 'html/vip/vip_order_plan', plan_id });
  },
});
