import { Dates, definePage, onLoginListener, VekApi, VekApiUI } from 'core';
import { figures } from '../_figures';
import { menus } from '../_menus';
import { fillParts, partNames } from '../_parts';
import { today } from '../_today';
import { user } from '../_user';

const pauseMilliseconds = 3000;
let loadedAt = new Date(0);

/**
 * The home tab. Its markup names the parts of the page, and `parts` has a function for each that loads it. With `isAnew` the
 * function asks the server again for data that the phone has kept.
 *
 * An edition chooses its parts in a page of its own, "index_my_tkw.html". Parts that are empty there get the markup of
 * "_parts.html". The edition's "index_my_tkw.ts" can change the functions in `parts`, or add some.
 */
export const page = definePage({
  parts: {
    date: () => today.showDate(),
    weather: () => today.startWeather(),
    user: (isAnew) => user.loadUser(isAnew),
    figures: () => figures.getSalesInfo(),
    menus: () => menus.doGetUserMenus(true),
  } as Record<string, (isAnew: boolean) => unknown>,

  canPull: true,

  ready() {
    fillParts();
    VekApiUI.initLayout();
    if (page.canPull) VekApiUI.onHeaderRefresh(() => page.onUserlog());
    VekApiUI.addEventCallback('onClerkInfoChanged', () => page.onUserlog());
    VekApiUI.addEventCallback('reFreshUserInfo', () => user.reShowUserInfo());
    VekApiUI.addEventCallback('onRefreshWumUnReadCount', () => menus.loadBadges());
    VekApiUI.onWindowShow(() => page.comeBack());
    device.events.on('resume', () => page.comeBack());
    onLoginListener();
    page.refresh();
  },

  refresh(isAnew = false) {
    loadedAt = new Date();
    for (const name of partNames()) void page.parts[name]?.(isAnew);
  },

  /** Runs after a login, after a change of store, and when the page is pulled down. */
  onUserlog: (): void => page.refresh(true),

  /** The main window calls this whenever it shows the tab. */
  onShowed() {
    void menus.doGetUserMenus();
    page.comeBack();
  },

  /** Loads the sales again when the user comes back to the page, and everything on a new day. */
  comeBack() {
    const known = VekApi.getLoginUser();
    const inOwnStore = VekApi.inTodaysStore(known);
    // Whoever helped out in another store yesterday goes back to her own, but not in the middle of her work.
    if (inOwnStore !== known && device.windows.names().at(-1) === device.page.window)
      return VekApiUI.sendEvent('onLogin', VekApi.getLoginUser(inOwnStore));
    const before = loadedAt;
    const now = new Date();
    if (now.getTime() - before.getTime() < pauseMilliseconds) return;
    loadedAt = now;
    if (!Dates.isCurDay(before, now)) page.onUserlog();
    else if (partNames().includes('figures')) void figures.getSalesInfo();
  },
});
