import { definePage, VekApiUI } from 'core';
import { PopUp } from 'kit';

/** Asks how new arrivals are to be shown. */
export const page = definePage({
  ready: () => PopUp.open(),

  choose(_: unknown, item: HTMLElement) {
    VekApiUI.sendEvent('style_new_show_mode_select', item.getAttribute('val'), device.page.window, device.page.frame);
    PopUp.close();
  },

  leave: PopUp.leave,
  close: PopUp.close,
});
