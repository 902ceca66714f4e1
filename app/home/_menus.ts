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

/** Receives the tiles to draw, the reason for a failure, and all granted menus by their codes. */
export type OnMenus<T = TileGroup[] | false> = (
  shown: T,
  failure: string | undefined,
  granted: Record<string, MenuItem>,
) => unknown;

/** The storage key under which this page keeps its tiles for the next start. Other pages keep theirs in another form. */
const place = `menus ${location.pathname.split('/').pop()}`;

/** The user and store that the tiles belong to. */
let owner = '';
/** Whether the tiles match the server's grants, or are just being loaded. */
let isCurrent = false;
/** The tile groups on the screen, as text. If a reload brings the same groups, nothing is drawn anew. */
let shown = '';
let lastLoad = 0;

async function show(groups: TileGroup[]): Promise<void> {
  const text = JSON.stringify(groups);
  if (text === shown) return;
  shown = text;
  await menus.drawGroups(groups);
}

/** Shows something while the tiles are loading: the tiles that are there, those from the last start, or grey rows. */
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

  /** Loads the user's grants, and joins them with what the app knows of each menu. */
  async getBRELUserMennus(call: OnMenus) {
    const asker = viewer();
    let failure: string | undefined;
    const granted = await Menu.getUserMennus(VekApi.getLoginUser().USERID, (_, msg) => (failure = msg), '', false);
    // Another user has logged in meanwhile, and her menus are being loaded.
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

  /**
   * Shows the tiles of the last start at once, and then the present ones. Tiles that are there aren't loaded again, except
   * with `reload`.
   */
  async doGetUserMenus(reload?: boolean) {
    const isOther = owner !== viewer();
    if (!isLoggedIn() || (isCurrent && !isOther && reload !== true)) return;
    const load = ++lastLoad;
    owner = viewer();
    isCurrent = true;
    const showingKept = showMeanwhile(isOther);
    await menus.askGroups(async (groups, failure) => {
      await showingKept;
      if (load !== lastLoad) return;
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

  /** Tells the main window to show its cashier button only to users with the cashier's tile. */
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

  /** Shows grey rows in place of the tiles. */
  drawWaiting() {
    shown = '';
    drawPart('menus', [{}], undefined, '<div class="card loading"></div>');
  },

  /** Shows a message in place of the tiles, and a way to try again. */
  drawNotice(text: string, state = '') {
    drawPart('menus', [{ text, state }]);
  },
});

// The user may have read or finished something in another window.
VekApiUI.onWindowShow(() => {
  if ($('.menu-group').length) menus.loadBadges();
});
