import { definePage, getParameter, VekApi, VekApiUI } from 'core';
import { rowsOf } from 'kit';
import { sectionsOf } from '../../_grants';
import { menus } from '../../_menus';
import { fillParts } from '../../_parts';

/** The menus inside a folder. */
const page = definePage({
  ready() {
    fillParts();
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onRefreshWumUnReadCount', () => menus.loadBadges());
    void page.doGetUserMenus();
  },

  async doGetUserMenus() {
    menus.drawWaiting();
    const { success, data, msg } = await VekApi.microservice('mira-service-mobile/api/mobile/menugroup/app/query/menu', {
      userId: VekApi.getLoginUser().USERID,
      searchstr: 'C1CC',
      parentId: getParameter('groupId'),
    });
    if (!success) return menus.drawNotice(msg || '获取用户菜单失败', 'failed');
    const [folder] = rowsOf(data);
    if (!folder) {
      await VekApiUI.showToast('该菜单组下没有配置菜单或子分类，请配置', 1000);
      return device.windows.close();
    }
    const sections = sectionsOf(folder.item);
    if (!sections.some(({ item }) => item.length)) return menus.drawNotice('暂无数据');
    await menus.drawGroups(sections);
    menus.loadBadges();
  },
});
