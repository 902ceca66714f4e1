/*
 * Sets up a day's page: the period first, then the summary, the ranking and the orders, which
 * build their requests from the keys of that period.
 */
import { definePage, VekApiUI } from 'core';
import { text } from 'kit';
import { showOrders } from '../_orders';
import { periodKeys, showPeriod } from '../_period';
import { day } from '../_periodKinds';
import { ofRole, showRanking, showSummary } from '../_sales';

const services = 'com.kelo.app.service';

/** A day's sales against the target, with its orders. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showPeriod(day, text(device.page.params, 'date'));
    showSummary({
      service: ofRole(`${services}.quota2.QueryQuotaInfo_DayService`),
      query: periodKeys,
      names: ['当日', '当月'],
    });
    showRanking({ service: ofRole(`${services}.topsale.QueryDepotSaleDayTopService`), query: periodKeys });
    showOrders({
      title: '订单',
      service: ofRole(`${services}.quotasale.QueryDepotSaleInfoService`),
      // Being a function, it takes the keys when it is called, and not once when the page opens.
      query: () => ({ ...periodKeys(), type: 0 }),
      goods: 'CLOTHING_LIST',
    });
  },
});
