import { basePage, changePage, definePage, Menu, VekApi, VekApiUI, type MenuItem } from 'core';
import { text } from 'kit';
import { isTile, menusIn, tilesOf } from '../_grants';
import type { menus, OnMenus } from '../_menus';
import { viewer } from '../_viewer';
import type { shortcutLists } from '../html/user/menus_tkw';
import { panels } from './_panels';

const base = basePage<typeof menus>();

/** Two rows of tiles, the last of which leads to all menus. */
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

/** Where the menus don't all find room, the green channel gives way and the product manual keeps the last place. */
function choose(tiles: MenuItem[]): MenuItem[] {
  const sorted = shortcuts.computerDepotMenuOrder(tiles, ownShortcuts());
  const chosen: MenuItem[] = [];
  for (const tile of sorted) {
    if (sorted.length > room && greenChannels.includes(tile.menuId)) continue;
    chosen.splice(productManuals.includes(tile.menuId) ? room - 1 : chosen.length, 0, tile);
  }
  return chosen.length > room ? [...chosen.slice(0, room), more] : chosen;
}

/** The home tab has a few menus in one group, in the order of the edition. */
const shortcuts = definePage({
  /** Joins the flat list of what the server grants with what the app knows of each menu. */
  async getBRELUserAllMennus(call: OnMenus<MenuItem[]>) {
    const asker = viewer();
    let failure: string | undefined;
    const list = await Menu.getAllUserMennus(VekApi.getLoginUser().USERID, (_, msg) => (failure = msg), '', false);
    // Somebody else has logged in meanwhile, and the menus are being loaded for him.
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
    // Other pages read here which menus the user has.
    VekApi.storage('menus', tiles.map(({ menuId }) => menuId).join());
    return base.drawGroups([{ groupName: '', item: choose(tiles) }]);
  },
});
