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
    // The app's menu gives this button an icon that promises to add something.
    if (isPresale) Header.setButton({ rightBtnIcon: 'icon-more' });
    VekApi.on('billShown', activities.showActivities);
    VekApi.on('billShown', stock.awaitLines);
    VekApiUI.addEventCallback('onHeadChooseAllDepot', store.switchStore);
    device.events.onPullToRefresh(bill.readAgain);
    device.events.on('viewappear', bill.refresh);
    onDoubt(bill.refresh);
    VekApiUI.addEventCallback('onSaleDepotChange', bill.refresh);
    // After these events another bill takes the place of the one on the screen. After a payment, the new one is there by the time
    // the clerk comes back.
    for (const change of ['onCreateOrder', 'onKeepOrder', 'onGetKeepOrder']) VekApiUI.addEventCallback(change, bill.showNext);
    void bill.refresh();
  },
});
