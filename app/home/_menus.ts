import './_routing';
import {
  $,
  definePage,
  getUserUnReadCount,
  getVekGrideHtml,
  html,
  Menu,
  type MenuItem,
  rootUrl,
  Vek,
  VekApi,
  VekApiUI,
} from 'core';
import { isTile, menusIn, tilesOf, type TileGroup } from './_grants';
import { drawPart } from './_parts';
import { isLoggedIn, viewer } from './_viewer';

/** Gets what is to be drawn, why it could not be read, and all granted menus by code. */
export type OnMenus<T = TileGroup[] | false> = (
  shown: T,
  failure: string | undefined,
  granted: Record<string, MenuItem>,
) => unknown;

/** Where the tiles are kept for the next start: another page may show them in another form. */
const place = `menus ${location.pathname.split('/').pop()}`;

/** For whom the tiles are. */
let owner = '';
/** They are what the server grants now, or that is being asked. */
let isCurrent = false;
/** The groups that show, as text: a reload that changes nothing leaves tiles and badges alone. */
let shown = '';
let latest = 0;

async function show(groups: TileGroup[]): Promise<void> {
  const text = JSON.stringify(groups);
  if (text === shown) return;
  shown = text;
  await menus.drawGroups(groups);
}

/** What was granted last, or else where the tiles will stand. Those that are there stay, unless they are another's. */
function showMeanwhile(isOther: boolean): Promise<void> | undefined {
  const kept = isOther ? keptGroups() : [];
  if (kept.length) return show(kept);
  if (isOther || !$('.menu-group').length) menus.drawWaiting();
  return undefined;
}

function keptGroups(): TileGroup[] {
  const kept = Vek.getJson(VekApi.storage(place));
  return (kept.owner === owner && kept.groups) || [];
}

/** The tiles of the user's menus. */
export const menus = definePage({
  grid: { template: 'menu_v1', col: 4, showIconImage: true },

  /** Joins what the server grants with what the app knows of each menu. */
  async getBRELUserMennus(call: OnMenus) {
    const asker = viewer();
    let failure: string | undefined;
    const granted = await Menu.getUserMennus(VekApi.getLoginUser().USERID, (_, msg) => (failure = msg), '', false);
    // Somebody else has logged in meanwhile, and the menus are being loaded for him.
    if (asker !== viewer()) return;
    Menu._allmenus_ = menusIn((granted || []).flatMap(({ item }) => item ?? []));
    Menu._groupNums_ = {};
    const groups = granted && [
      ...granted.map(({ groupName, item }) => ({ groupName, item: tilesOf(item).filter(isTile) })),
      { groupName: '通用菜单', item: Menu.getCommonMenus() },
    ];
    await call(groups, failure, Menu._allmenus_);
    menus.offerCashier();
  },

  askGroups: (call: OnMenus): Promise<void> => menus.getBRELUserMennus(call),

  /** Shows at once what was granted last, then what the server grants now. Menus that are there stay, unless `reload`. */
  async doGetUserMenus(reload?: boolean) {
    const isOther = owner !== viewer();
    if (!isLoggedIn() || (isCurrent && !isOther && reload !== true)) return;
    const load = ++latest;
    owner = viewer();
    isCurrent = true;
    const showingKept = showMeanwhile(isOther);
    await menus.askGroups(async (groups, failure) => {
      await showingKept;
      if (load !== latest) return;
      if (groups) {
        VekApi.storage(place, JSON.stringify({ owner, groups }));
        await show(groups);
      }
      const hasTiles = $('.menu-group').length > 0;
      isCurrent = hasTiles && !failure;
      if (!hasTiles) menus.drawNotice(failure ?? '请先让管理员为您分配菜单', failure && 'failed');
      else if (failure) void VekApiUI.showToast(failure);
      else menus.loadBadges();
    });
  },

  /** The main window offers its cashier button to those who have the cashier's tile. */
  offerCashier: (): void => void VekApiUI.callFunction('index', '', 'hidePos', !$('[menu_id="C1CC0006"]').length),

  loadBadges: (): void => void getUserUnReadCount(),

  async drawGroups(groups: TileGroup[]) {
    const { template, col, showIconImage } = menus.grid;
    const markup = await VekApiUI.getTemplates({ name: 'index_my_menu', tmpl: template });
    const gridOf = (tiles: MenuItem[]) => {
      const items = tiles.map((tile) => ({ ...tile, iconImage: tile.iconImage && rootUrl + tile.iconImage }));
      return html`<div class="vek-grid col${col}">${getVekGrideHtml({ col, showIconImage, items, tmpl: markup?.tmpl_item })}</div>`;
    };
    drawPart(
      'menus',
      groups.filter(({ item }) => item.length),
      ({ item }) => ({ item: gridOf(item) }),
      markup?.tmpl ?? '',
    );
  },

  /** Grey rows in place of the tiles. */
  drawWaiting() {
    shown = '';
    drawPart('menus', [{}], undefined, '<div class="card loading"></div>');
  },

  /** Says in place of the tiles why there are none, with a way to try again. */
  drawNotice(text: string, state = '') {
    drawPart('menus', [{ text, state }]);
  },
});

// Whoever comes back has read or finished something meanwhile.
VekApiUI.onWindowShow(() => {
  if ($('.menu-group').length) menus.loadBadges();
});
