import { definePage, getParameter, getUserUnReadCount, VekApiUI } from 'core';
import { askMenus, sectionsOf } from '../../_grants';
import { askTemplate, menus } from '../../_menus';
import { fillParts } from '../../_parts';

/** What a folder among the menus holds. */
const page = definePage({
  ready() {
    fillParts();
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onRefreshWumUnReadCount', () => getUserUnReadCount());
    void page.loadMenus();
  },

  async loadMenus() {
    const [{ success, data, msg }, template] = await Promise.all([askMenus(getParameter('groupId')), askTemplate()]);
    if (!success) return menus.drawNotice(msg || '获取用户菜单失败', 'failed');
    const folder = data?.[0];
    if (folder) {
      menus.drawGroups(sectionsOf(folder.item), template);
      return getUserUnReadCount();
    }
    await VekApiUI.showToast('该菜单组下没有配置菜单或子分类，请配置', 1000);
    device.windows.close();
  },
});
