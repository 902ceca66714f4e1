import { $, definePage, VekApiUI } from 'core';

const { params, window: windowName, frame } = device.page;

/** A short menu under the main window's header. That window moves it in and out, and opens what is picked. */
export const sideMenu = definePage({
  startMenu() {
    VekApiUI.initLayout({ debug: false });
    if (Number.isFinite(params.marginTop)) $('.menu-pop').css('marginTop', params.marginTop);
  },

  doShow: () => void $('.menu-pop').removeClass('dn'),
  doHide: () => void $('.menu-pop').addClass('dn'),

  onMenuItemClick(_: unknown, entry: HTMLElement) {
    const [url, winName] = ['url', 'winName'].map((name) => entry.getAttribute(name) ?? '');
    VekApiUI.sendEvent('menu_click', { url, winName, text: $(entry).find('.menu-title').text() }, windowName, frame);
  },
});
