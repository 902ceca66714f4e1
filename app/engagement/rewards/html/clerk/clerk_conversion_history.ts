/*
 * Lists the user's orders, ten to a page, and opens the details of one by its order_no. Before it
 * loads, it tidies up after an order by closing the shop windows and announcing that the gold may
 * have changed.
 */
import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, shortTime, text } from 'kit';
import { stateOf } from '../../_prizes';

/** The prizes that the user has ordered. After an order the app comes to this page. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // The names are looked up first, as the page can also be opened when neither window exists.
    for (const name of ['conversion_shop_buy', 'conversion_shop_details'])
      if (device.windows.names().includes(name)) device.windows.close(name);
    // On this event my_grades, my_grades_tkw and my_grades_conversion load their data again.
    VekApiUI.sendEvent('onRefreshMyGradesConversion');
    list({
      service: 'MiraBrelService.redeem.QueryMyRedeemGoods',
      pageSize: 10,
      query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize, exch_user_id: VekApi.getLoginUser().USERID }),
      fields: (order) => ({ ...stateOf(order), order_date: shortTime(text(order, 'order_date')) }),
    });
  },

  onListItemClick(order: ServerRecord) {
    const params = { title: '订单详情', content: 'html/clerk/clerk_conversion_details', id: text(order, 'order_no') };
    VekApiUI.openWindow('base', 'clerk_conversion_details', params);
  },
});
