import { basePage, changePage, definePage, Menu, VekApi, VekApiUI, type MenuItem } from 'core';
import { text } from 'kit';
import { isTile, menusIn, tilesOf } from '../_grants';
import type { menus, OnMenus } from '../_menus';
import { viewer } from '../_viewer';
import type { shortcutLists } from '../html/user/menus_tkw';
import { panels } from './_panels';

const base = basePage<typeof menus>();

/** The number of tiles in two rows, without the last place, which is for the tile "更多". */
const room = 7;
const productManuals = ['C1CC0118', 'C1CC2074', 'C1CC4031'];
const greenChannels = ['C1CC0114', 'C1CC2073', 'C1CC4032'];

const more: MenuItem = {
  itemText: '更多',
  iconImage: 'css/home/images_tkw/more.png',
  iconClass: 'icon-ea50',
  iconColor: '#CAB47B',
  win_name: '',
  win_params: {},
  menuId: '',
  STORE_ID: '',
  attr: { tap: 'toMenuGroup' },
};

function ownShortcuts(): MenuItem[] {
  const lists = Menu as typeof Menu & typeof shortcutLists;
  const type = String(VekApi.getLoginUser().USERTYPE);
  if (type === '2') return lists.getDepotShowMenus();
  return type === '0' ? lists.getCompanyShowMenus() : lists.getFranchiserShowMenus();
}

/**
 * Chooses the tiles for the home tab. If there are too many, the green channel is left out. The product manual keeps the last
 * place.
 */
function choose(tiles: MenuItem[]): MenuItem[] {
  const sorted = shortcuts.computerDepotMenuOrder(tiles, ownShortcuts());
  const chosen: MenuItem[] = [];
  for (const tile of sorted) {
    if (sorted.length > room && greenChannels.includes(tile.menuId)) continue;
    chosen.splice(productManuals.includes(tile.menuId) ? room - 1 : chosen.length, 0, tile);
  }
  return chosen.length > room ? [...chosen.slice(0, room), more] : chosen;
}

/** This home tab shows a few menus in one group, in the order of the edition. */
const shortcuts = definePage({
  /** Loads the user's grants as a flat list, and joins them with what the app knows of each menu. */
  async getBRELUserAllMennus(call: OnMenus<MenuItem[]>) {
    const asker = viewer();
    let failure: string | undefined;
    const list = await Menu.getAllUserMennus(VekApi.getLoginUser().USERID, (_, msg) => (failure = msg), '', false);
    // Another user has logged in meanwhile, and her menus are being loaded.
    if (asker !== viewer()) return;
    const grants = (list || []).flatMap((entry) => (text(entry, 'storeId') ? entry : (entry.ITEMS ?? [])));
    await call(tilesOf(grants).filter(isTile), failure, menusIn(grants));
    base.offerCashier();
  },

  computerDepotMenuOrder(tiles: MenuItem[], first: MenuItem[]): MenuItem[] {
    const places = new Map(first.map(({ menuId }, at) => [menuId, at]));
    const placeOf = ({ menuId }: MenuItem) => places.get(menuId) ?? first.length;
    return [...tiles].sort((one, other) => placeOf(one) - placeOf(other));
  },

  toMenuGroup() {
    VekApiUI.openWindow('base', 'allMenus', { title: '全部菜单', content: 'html/menu/groups' });
  },
});

changePage<typeof menus>({
  grid: { ...base.grid, template: 'menu_v2' },
  loadBadges() {},

  askGroups: (call) =>
    shortcuts.getBRELUserAllMennus((item, failure, granted) => {
      if (!failure) panels.showPanels(granted);
      return call(!failure && [{ groupName: '', item }], failure, granted);
    }),

  drawGroups([group]) {
    const tiles = (group?.item ?? []).filter((tile, at, all) => all.findIndex(({ menuId }) => menuId === tile.menuId) === at);
    // Other pages read the user's menus from here.
    VekApi.storage('menus', tiles.map(({ menuId }) => menuId).join());
    return base.drawGroups([{ groupName: '', item: choose(tiles) }]);
  },
});
