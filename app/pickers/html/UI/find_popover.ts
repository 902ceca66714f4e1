import { $, definePage, getVekGrideHtml, Menu, rootUrl, VekApi, VekApiUI } from 'core';
import { close, openPopUp } from '../../_opener';

const tasks = '_C1CC00099';
/** Forum, questions and live streaming by the kind of user: head office, store, and branches with the rest. */
const community: Record<string, string[]> = {
  0: ['C1CC2042', 'C1CC2057', 'C1CC2051'],
  2: ['C1CC0068', 'C1CC0083', 'C1CC0076'],
};
const ofBranches = ['C1CC4002', 'C1CC4020', 'C1CC4016'];

/** Tiles for tasks and for what colleagues share. Only those are shown whose menus the user has. */
export const page = definePage({
  ready() {
    openPopUp();
    const granted = (VekApi.storage('menus') || '').split(',').filter(Boolean);
    if (!granted.length) return;
    const codes = community[VekApi.getLoginUser().USERTYPE!] ?? ofBranches;
    const items = [tasks, ...codes.filter((code) => granted.includes(code))]
      .flatMap((code) => Menu.getInfo(code) ?? [])
      .map((menu) => ({ ...menu, iconImage: menu.iconImage && rootUrl + menu.iconImage }));
    $('.vek-grid')
      .addClass(`col${items.length}`)
      .html(getVekGrideHtml({ items, col: items.length, showIconImage: true }));
  },

  close,

  onMyOpClick(_record: unknown, tile: HTMLElement) {
    const menu = Menu.getInfo(tile.getAttribute('menu_id')!)!;
    close();
    VekApiUI.openWindow('base', menu.win_name, { title: menu.itemText, ...menu.win_params, menu_id: menu.menuId });
  },
});
