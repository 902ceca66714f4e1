import { definePage, VekApi, VekApiUI } from 'core';
import { bill } from '../../cart/_bill';
import '../../cart/_checkout';
import '../../cart/_editing';

/** What a customer buys, on the store's open bill, up to the checkout. */
definePage({
  ready() {
    VekApi.data('department_id', VekApi.getLoginUser().DEPARTID);
    VekApiUI.initLayout();
    device.events.onPullToRefresh(bill.refresh);
    device.events.on('viewappear', bill.load);
    VekApiUI.addEventCallback('onKeepOrder', bill.load);
    void bill.refresh();
  },
});
