/*
 * Lists a member's purchases at the user's store, ten at a time. The member and the period come
 * from the page that opens this one, as `vip_id` and `query_type`.
 */
import { definePage, VekApi, VekApiUI } from 'core';
import { list, rowsOf, text } from 'kit';
import { describePurchase, groupByDay } from '../../../shared/purchases';

const { vip_id, query_type } = device.page.params;
const date = 'bill_create_date_';

/** What an active member has bought in a period, day by day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const depot_id = VekApi.getLoginUser().DEPARTID;
    list({
      service: 'keloBrelService.vipPush.PageQueryVipPushConsumeDetailListService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, vip_id, depot_id, query_type }),
      // Bills without this date are dropped, because `loaded` groups the list by it.
      rows: (result) => rowsOf(result).filter((bill) => text(bill, date)),
      fields: (bill) => describePurchase(bill),
      loaded: ({ list: place }) => groupByDay(place, date),
    });
  },
});
