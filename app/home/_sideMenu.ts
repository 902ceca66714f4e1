import { $, definePage, Vek, VekApiUI } from 'core';

const { params, window: windowName, frame } = device.page;

/** A short menu below the main window's header. The main window moves the menu in and out, and opens the chosen page. */
export const sideMenu = definePage({
  startMenu(side: 'start' | 'end') {
    VekApiUI.initLayout({ debug: false });
    $('.dialog-mask').css({ alignItems: 'start', justifyContent: side, paddingTop: Vek.getFloatValue(params.marginTop) });
  },

  doShow: () => void $('.dialog-mask').removeClass('dn'),
  doHide: () => void $('.dialog-mask').addClass('dn'),

  /** After a tap beside the entries the names are empty, and the main window only closes the menu. */
  onMenuItemClick(_: unknown, entry: HTMLElement) {
    const [url, winName] = ['url', 'winName'].map((name) => entry.getAttribute(name) ?? '');
    VekApiUI.sendEvent('menu_click', { url, winName, text: $(entry).children('.menu-title').text() }, windowName, frame);
  },
});
