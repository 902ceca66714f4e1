import {
  $, definePage, getUserUnReadCount, getVekGrideHtml, Menu, openScanner, rootUrl, Vek, VekApi, VekApiUI, type MenuItem,
} from 'core';
import { askMenus, isWeb, menusIn, tilesOf, type GrantGroup, type TileGroup } from './_grants';
import { drawPart } from './_parts';
import { viewer } from './_viewer';

/** The markup of a group of tiles. */
export const askTemplate = async () => (await VekApiUI.getTemplates({ name: 'index_my_menu', tmpl: 'menu_v1' }))?.tmpl;

/** Figures on one edition's home tab: granted as menus are, but no tiles. */
const panels = ['C1CC0077', 'C1CC0078', 'C1CC0079'];

/** For whom the tiles are, or are being loaded. */
let owner = '';
let latest = 0;
/** The granted groups that show, as text. */
let shown: string | undefined = '';
/** Where they are kept for the next start: another page may ask for them in another form. */
const place = `menus ${location.pathname.split('/').pop()}`;

/** The tiles of the user's menus, and what a tap on one opens. */
export const menus = definePage({
  askGroups: () => askMenus(),

  /** Loads the menus unless they are there: the frame is shown again and again. */
  showMenus() {
    if (owner !== viewer()) void menus.loadMenus();
  },

  /** Shows at once what was granted last, then what the server grants now. */
  async loadMenus() {
    if (!VekApi.getLoginUser().SESSIONKEY) return;
    const load = ++latest;
    const isOther = owner !== viewer();
    owner = viewer();
    const asked = menus.askGroups();
    const template = await askTemplate();
    if (isOther) {
      const kept = VekApi.getJson(VekApi.storage(place));
      menus.showGranted(kept.owner === owner ? kept.granted : undefined, template);
    }
    const { success, data, msg } = await asked;
    // Somebody else has logged in meanwhile, and the menus are being loaded for him.
    if (load !== latest) return;
    if (success) {
      const granted: GrantGroup[] = Vek.isArray(data) ? data : [];
      VekApi.storage(place, JSON.stringify({ owner, granted }));
      menus.showGranted(granted, template);
    }
    const failure = success ? '' : msg || '获取用户菜单失败';
    if ($('.menu-group').length) {
      if (failure) void VekApiUI.showToast(failure);
      void getUserUnReadCount();
    } else {
      owner = '';
      menus.drawNotice(failure || '请先让管理员为您分配菜单', failure && 'failed');
    }
    // The main window offers its cashier button to those who may use it.
    void VekApiUI.callFunction('index', '', 'hidePos', !Menu._allmenus_.C1CC0006);
  },

  /** Draws a tile for each menu; none while it isn't known what is granted. */
  showGranted(granted: GrantGroup[] | undefined, template?: string) {
    if (JSON.stringify(granted) === shown) return;
    shown = JSON.stringify(granted);
    // The badges need them, and who asks whether a menu is there.
    Menu._allmenus_ = menusIn(granted?.flatMap(({ item }) => item ?? []));
    const groups = (granted ?? []).map(({ groupName, item }) => (
      { groupName, tiles: tilesOf(item).filter(({ menuId }) => !panels.includes(menuId)) }));
    if (granted) groups.push({ groupName: '通用菜单', tiles: Menu.getCommonMenus() });
    menus.drawGroups(groups, template);
  },

  drawGroups(groups: TileGroup[], template = '') {
    drawPart('menus', groups.filter(({ tiles }) => tiles.length), ({ tiles }) => ({ item: menus.drawTiles(tiles) }), template);
  },

  /** Says in place of the tiles why there are none, with a way to try again. */
  drawNotice(text: string, state = '') {
    drawPart('menus', [{ text, state }]);
  },

  drawTiles(tiles: MenuItem[]): string {
    const items = tiles.map((tile) => ({ ...tile, iconImage: tile.iconImage && rootUrl + tile.iconImage }));
    return `<div class="vek-grid col4">${getVekGrideHtml({ col: 4, showIconImage: true, items })}</div>`;
  },

  onMyOpClick(_: unknown, tile: HTMLElement) {
    if (tile.classList.contains('disabled')) return;
    const code = tile.getAttribute('menu_id') ?? '';
    const groupId = tile.getAttribute('groupid');
    const title = $(tile).find('.vek-grid-item-text').text().trim();
    const menu = Menu.getInfo(code);
    const url = tile.getAttribute('url');
    if (menu) menus.openMenu(menu.win_name, { title, ...menu.win_params, menu_id: code, ...(isWeb(url) && { content: url, keyBackCall: false }) });
    else if (groupId) VekApiUI.openWindow('base', `sub_menu_${groupId}`, { title, groupId, content: 'html/menu/sub_ment' });
  },

  openMenu(name: string, params: Record<string, any>) {
    if (name === 'clerk_invite_code') void menus.openOwnQrcode();
    else if (name === 'styleDetailWin') openScanner((code) => void VekApiUI.callFunction('index', 'styleFrame', 'getPrintCode', [code, true]));
    else if (params.content) VekApiUI.openWindow('base', name, params);
  },

  /** The code by which members follow this clerk on WeChat. */
  async openOwnQrcode() {
    VekApiUI.loader.show();
    const link = await VekApi.getUserQrcode();
    if (!link) return;
    if (!link.Url) return void VekApiUI.showToast('获取二维码失败');
    const { api_url = '', channel = '' } = VekApi.appConfig();
    // These two editions have the server draw the code; elsewhere the page does.
    const imagUrl = ['ruvo', 'wum'].includes(channel) ? `${api_url.replace(/\/$/, '')}/BarCodes/Qrcode?code=${encodeURIComponent(link.Url)}` : '';
    VekApiUI.openWindow('base', 'userVipCode', {
      title: '我的二维码', content: 'html/user/user_vip_code', code_url: link.Url, imagUrl,
      expire_seconds: Vek.getFloatValue(link.expire_seconds), showShare: true, hideCopy: true,
      rightBtnIcon: [{ icon: 'icon-f410', val: 'save' }],
    });
  },
});
