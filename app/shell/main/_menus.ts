import { definePage, VekApi, VekApiUI } from 'core';
import { placeOfContent } from '../_window';

/** The frames of the menus, with the side of the screen beyond which each waits: -1 left, 1 right. */
const sides = { index_slide_menu: -1, index_add_menu: 1 };
type SideMenu = keyof typeof sides;

const settings = {
  MENU_TEXT: '设置',
  WIN_NAME: 'settings',
  MENU_URL: 'html/settings',
  MENU_ICO: 'icon-f610',
  MENU_COLOR: '#27B0FF',
};
const download = {
  MENU_TEXT: 'APP下载二维码',
  WIN_NAME: 'settings',
  MENU_URL: 'html/settings/app_download_qr',
  MENU_ICO: 'icon-f008',
  MENU_COLOR: '#44aff2',
};

let openMenu: SideMenu | undefined;

const tell = (menu: SideMenu, method: 'doShow' | 'doHide') => void VekApiUI.callFunction(device.page.window, menu, method);
const placeAside = (menu: SideMenu) => sides[menu] * placeOfContent().w;

function load(menu: SideMenu, params = {}): void {
  if (device.windows.frameNames().includes(menu)) return;
  const { y: marginTop, w } = placeOfContent();
  // The user may open a menu before its page has loaded. The page is then told as soon as it has.
  device.windows.onFrameLoad(menu, ({ kind }) => kind === 'end' && openMenu === menu && tell(menu, 'doShow'));
  VekApiUI.openPopover(`html/${menu}`, menu, { ...params, marginTop }, placeAside(menu), 0, w, 'auto');
}

function toggle(menu: SideMenu): void {
  const wasOpen = openMenu === menu;
  menus.hideMenus();
  if (wasOpen) return;
  menus.initSlideMenu();
  openMenu = menu;
  device.windows.setFrame(menu, { rect: { x: 0 } });
  device.windows.bringFrameToFront(menu);
  tell(menu, 'doShow');
}

/** The two menus of the main window's header. */
export const menus = definePage({
  initSlideMenu() {
    load('index_slide_menu', { op: { menus: VekApi.appConfig().appname ? [settings, download] : [settings] } });
    load('index_add_menu');
  },

  showSliedMenu: () => toggle('index_slide_menu'),
  showAddMenu: () => toggle('index_add_menu'),

  /** Hides the open menu; false if none was open. */
  hideMenus(): boolean {
    if (!openMenu) return false;
    tell(openMenu, 'doHide');
    device.windows.setFrame(openMenu, { rect: { x: placeAside(openMenu) } });
    openMenu = undefined;
    return true;
  },

  onMenuClick({ url, text, winName }: { url?: string; text?: string; winName?: string }) {
    menus.hideMenus();
    if (url) setTimeout(() => VekApiUI.openWindow('base', winName, { title: text, content: url }), 200);
  },
});
