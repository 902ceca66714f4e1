/*
 * Lists the ways into a store's sales documents and opens the one that is tapped. The entries are
 * drawn at the start and again whenever the user pulls to refresh.
 */
import { definePage, VekApi, VekApiUI } from 'core';
import { draw } from 'kit';
import { ownStore } from '../../../_user';

const retail = { ITEM_ID: 'order_retail_list', ITEM_NAME: '零售单', ITEM_URL: 'html/order/retail/list', icon: 'icon-receipt' };
const omniChannel: typeof retail = {
  ITEM_ID: 'full_order_center',
  ITEM_NAME: '全渠道订单中心',
  ITEM_URL: 'html/order/fullorder/list_process',
  icon: 'icon-package',
};

/** The way to a store's sales documents. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    device.events.onPullToRefresh(page.drawEntries);
    void page.drawEntries();
  },

  async drawEntries() {
    const channel = await VekApi.Pos.getChannelID(ownStore());
    // An answer that isn't a number becomes NaN, which isn't above 0, so the omni-channel entry is
    // left out.
    draw('.entries', 'entry', Number(channel) > 0 ? [retail, omniChannel] : [retail]);
    setTimeout(() => device.events.refreshed(), 200);
  },

  openEntry({ ITEM_ID, ITEM_NAME, ITEM_URL }: typeof retail) {
    VekApiUI.openWindow('base', ITEM_ID, { title: ITEM_NAME, content: ITEM_URL });
  },
});
