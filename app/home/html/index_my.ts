import { Dates, definePage, getUserUnReadCount, onLoginListener, VekApiUI } from 'core';
import { figures } from '../_figures';
import { menus } from '../_menus';
import { fillParts, partNames } from '../_parts';
import { today } from '../_today';
import { user } from '../_user';

const moment = 3000;
let loadedAt = new Date(0);

/**
 * The home tab. Its markup names the parts that it has, and `parts` tells how each is loaded.
 *
 * An edition chooses its parts in a page of its own, "index_my_tkw.html": a part that it leaves empty looks as in
 * "_parts.html", one that it fills looks as it says. Its "index_my_tkw.ts" changes what a part does, or adds one to
 * `parts`.
 */
export const page = definePage({
  parts: {
    date: () => today.showDate(),
    weather: () => today.loadWeather(),
    user: () => user.loadUser(),
    figures: () => figures.loadFigures(),
    menus: () => menus.loadMenus(),
  } as Record<string, () => unknown>,

  ready() {
    fillParts();
    VekApiUI.initLayout();
    VekApiUI.onHeaderRefresh(() => page.onUserlog());
    VekApiUI.addEventCallback('onClerkInfoChanged', () => page.onUserlog());
    VekApiUI.addEventCallback('reFreshUserInfo', () => user.loadUser());
    VekApiUI.addEventCallback('onRefreshWumUnReadCount', () => getUserUnReadCount());
    VekApiUI.onWindowShow(() => page.comeBack());
    device.events.on('resume', () => page.comeBack());
    onLoginListener();
    page.refresh();
  },

  refresh() {
    loadedAt = new Date();
    for (const name of partNames()) void page.parts[name]?.();
  },

  /** Called after a login, a change of store, and when the page is pulled down. */
  onUserlog: () => page.refresh(),

  /** The main window calls this each time it shows the tab. */
  onShowed() {
    menus.showMenus();
    page.comeBack();
  },

  /** Sales go on while the person is elsewhere, and the app stays open over night. */
  comeBack() {
    const before = loadedAt;
    const now = new Date();
    if (now.getTime() - before.getTime() < moment) return;
    loadedAt = now;
    if (!Dates.isCurDay(before, now)) page.refresh();
    else if (partNames().includes('figures')) void figures.loadFigures();
  },
});
