import { Dates, definePage, onLoginListener, VekApiUI } from 'core';
import { figures } from '../_figures';
import { menus } from '../_menus';
import { fillParts, partNames } from '../_parts';
import { today } from '../_today';
import { user } from '../_user';

const moment = 3000;
let loadedAt = new Date(0);

/**
 * The home tab. Its markup names the parts that it has, and `parts` tells how each is loaded: anew, or from what the phone
 * remembers.
 *
 * An edition chooses its parts in a page of its own, "index_my_tkw.html": a part that it leaves empty looks as in
 * "_parts.html", one that it fills looks as it says. Its "index_my_tkw.ts" changes what a part does, or adds one to
 * `parts`.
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

  /** Called after a login, a change of store, and when the page is pulled down. */
  onUserlog: (): void => page.refresh(true),

  /** The main window calls this each time it shows the tab. */
  onShowed() {
    void menus.doGetUserMenus();
    page.comeBack();
  },

  /** Sales go on while the person is elsewhere, and the app stays open over night. */
  comeBack() {
    const before = loadedAt;
    const now = new Date();
    if (now.getTime() - before.getTime() < moment) return;
    loadedAt = now;
    if (!Dates.isCurDay(before, now)) page.onUserlog();
    else if (partNames().includes('figures')) void figures.getSalesInfo();
  },
});
