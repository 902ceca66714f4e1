import { definePage, isStoreUser, VekApi, VekApiUI } from 'core';
import { Header, onDoubt } from 'kit';
import { isPresale } from '../../_mode';
import { activities } from '../../cart/_activities';
import { bill } from '../../cart/_bill';
import '../../cart/_adding';
import '../../cart/_checkout';
import '../../cart/_editing';
import { stock } from '../../cart/_stock';
import { store } from '../../cart/_store';

/** What a customer buys, on the store's open bill, up to the checkout. */
definePage({
  async ready() {
    VekApiUI.initLayout();
    if (!isStoreUser()) {
      void VekApiUI.showToast('只有店铺的账号可以收银');
      return device.windows.close();
    }
    if (!(await store.checkDistributor())) return device.windows.close();
    // The menu names a sign that promises to add something.
    if (isPresale) Header.setButton({ rightBtnIcon: 'icon-more' });
    VekApi.on('billShown', activities.showActivities);
    VekApi.on('billShown', stock.awaitLines);
    VekApiUI.addEventCallback('onHeadChooseAllDepot', store.switchStore);
    device.events.onPullToRefresh(bill.refresh);
    device.events.on('viewappear', bill.refresh);
    onDoubt(bill.refresh);
    for (const change of ['onKeepOrder', 'onGetKeepOrder', 'onSaleDepotChange']) VekApiUI.addEventCallback(change, bill.refresh);
    // By the time the clerk comes back from the payment, the next customer's bill is there.
    VekApiUI.addEventCallback('onCreateOrder', bill.retry);
    void bill.refresh();
  },
});
