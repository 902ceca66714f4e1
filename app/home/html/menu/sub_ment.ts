import { definePage, getParameter, getUserUnReadCount, VekApiUI } from 'core';
import { askMenus, menus, sectionsOf } from '../../_menus';
import { fillParts } from '../../_parts';

/** What a folder among the menus holds. */
const page = definePage({
  ready() {
    fillParts();
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onRefreshWumUnReadCount', () => getUserUnReadCount());
    void page.load();
  },

  async load() {
    const { success, data, msg } = await askMenus(getParameter('groupId'));
    if (!success) return void VekApiUI.showToast(msg);
    const folder = data?.[0];
    if (folder) return menus.drawGroups(sectionsOf(folder.item));
    await VekApiUI.showToast('该菜单组下没有配置菜单或子分类，请配置', 1000);
    device.windows.close();
  },
});
