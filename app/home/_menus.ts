import {
  $, definePage, getUserUnReadCount, getVekGrideHtml, Menu, openScanner, rootUrl, Vek, VekApi, VekApiUI, type MenuItem,
} from 'core';
import { drawPart } from './_parts';
import { viewer } from './_viewer';

/** A menu that the server grants, or a folder of menus. */
interface Grant {
  /** The menu's code. */
  storeId: string | number;
  /** -1: a folder. */
  storeType: string | number;
  groupId: string;
  /** A label in place of the menu's own, and a web page in place of its page. */
  menuAlianName?: string;
  menugrpUrl?: string;
  storeName?: string;
  menugrpId?: string;
  item?: Grant[];
}

interface GrantGroup {
  groupId: string;
  groupName: string;
  item?: Grant[];
}

/** Tiles under one title. */
export interface TileGroup {
  groupName: string;
  tiles: MenuItem[];
}

const isFolder = (grant: Grant) => String(grant.storeType) === '-1';
const isWeb = (address: unknown): address is string => /^https?:\/\//.test(String(address));

/** The user's menus by group, or what one folder holds. */
export const askMenus = (parentId = '-1') =>
  VekApi.microservice('mira-service-mobile/api/mobile/menugroup/app/query/menu', {
    userId: VekApi.getLoginUser().USERID, searchstr: 'C1CC', parentId,
  });

/** The markup of a group of tiles. */
export const askTemplate = async () => (await VekApiUI.getTemplates({ name: 'index_my_menu', tmpl: 'menu_v1' }))?.tmpl;

function folderTile({ storeName = '', menugrpId = '', groupId }: Grant): MenuItem {
  return {
    itemText: storeName, iconImage: 'css/images/menu_group.png', groupId, win_name: '', win_params: {},
    menuId: menugrpId, STORE_ID: '', attr: { tap: 'onMyOpClick', menu_id: menugrpId },
  };
}

/** What these grants show: a tile for each menu that this edition has, and for each folder that holds one. */
export function tilesOf(grants: Grant[] = []): MenuItem[] {
  return grants.flatMap((grant) => {
    if (isFolder(grant)) return tilesOf(grant.item).length ? folderTile(grant) : [];
    const tile = Menu.getInfo(String(grant.storeId));
    if (!tile) return [];
    if (grant.menuAlianName) tile.itemAliaText = grant.menuAlianName;
    if (isWeb(grant.menugrpUrl)) tile.attr.url = grant.menugrpUrl;
    return tile;
  });
}

/** The menus of a folder, then each folder in it with its menus. */
export function sectionsOf(grants: Grant[] = []): TileGroup[] {
  const menusIn = (item: Grant[] = []) => tilesOf(item.filter((grant) => !isFolder(grant)));
  const foldersIn = (item: Grant[] = []): TileGroup[] => item.filter(isFolder).flatMap((folder) =>
    [...foldersIn(folder.item), { groupName: folder.storeName ?? '', tiles: menusIn(folder.item) }]);
  return [{ groupName: '', tiles: menusIn(grants) }, ...foldersIn(grants)];
}

/** Keeps what is granted, also inside folders, for the badges and for pages that ask whether a menu is there. */
function keepGranted(grants: Grant[] = []): void {
  for (const grant of grants) {
    const menu = Menu.getInfo(String(grant.storeId));
    if (isFolder(grant)) keepGranted(grant.item);
    else if (menu) Menu._allmenus_[menu.menuId] = { ...menu, groupId: grant.groupId };
  }
}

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
    Menu._allmenus_ = {};
    for (const group of granted ?? []) keepGranted(group.item);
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
