import { $, definePage, VekApiUI } from 'core';

const group = 'vipInfos';

/** Frames whose page has loaded. Without a page, a frame can't object to the window being closed. */
const loaded = new Set<string>();
let current = 'detailFrame';

/** What the brand knows of a member beyond her purchases: a window of tabs, each a page of its own. */
export const page = definePage({
  getTabs: () => [
    { name: '会员资料', frameName: 'detailFrame', url: 'html/vip/infos_detail' },
    { name: '消费档案', frameName: 'consumptionFrame', url: 'html/vip/infos_consumption' },
    { name: '性格喜好', frameName: 'personalityFrame', url: 'html/vip/infos_personality' },
    { name: '购买记录', frameName: 'ordersFrame', url: 'html/vip/infos_orders' },
  ],

  ready() {
    VekApiUI.initLayout();
    const tabs = page.getTabs();
    $('#header').createVekTab({
      tabs,
      borderBottom: true,
      onTabSelected: (tab) => device.windows.setGroup(group, { index: $(tab).index() }),
    });
    for (const { frameName } of tabs) {
      device.windows.onFrameLoad(frameName, ({ kind, error }) => void (kind === 'end' && !error && loaded.add(frameName)));
    }
    VekApiUI.openPages({ name: group, url: tabs, scrollEnabled: false }, undefined, ({ index, name }) => {
      current = name;
      const tab = $('#header .vektab').eq(index);
      if (!tab.hasClass('active')) tab.trigger('click');
    });
  },

  /** The page of the shown tab may keep the window open. */
  async onKeyBackCall(): Promise<boolean> {
    if (!loaded.has(current)) return true;
    return (await VekApiUI.callFunction(device.page.window, current, 'onKeyBackCall')).data !== false;
  },

  onSrcollTopCall: () => VekApiUI.callFunction(device.page.window, current, 'onSrcollTopCall'),
});
