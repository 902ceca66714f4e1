import { $, definePage, Vek, VekApiUI } from 'core';

const { params, window: windowName, frame } = device.page;

/** A short menu under the main window's header. That window moves it in and out, and opens what is picked. */
export const sideMenu = definePage({
  startMenu(side: 'start' | 'end') {
    VekApiUI.initLayout({ debug: false });
    $('.dialog-mask').css({ alignItems: 'start', justifyContent: side, paddingTop: Vek.getFloatValue(params.marginTop) });
  },

  doShow: () => void $('.dialog-mask').removeClass('dn'),
  doHide: () => void $('.dialog-mask').addClass('dn'),

  /** A tap beside the entries picks nothing, and the main window only closes the menu. */
  onMenuItemClick(_: unknown, entry: HTMLElement) {
    const [url, winName] = ['url', 'winName'].map((name) => entry.getAttribute(name) ?? '');
    VekApiUI.sendEvent('menu_click', { url, winName, text: $(entry).children('.menu-title').text() }, windowName, frame);
  },
});
