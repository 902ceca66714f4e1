import { definePage, VekApiUI } from 'core';

/** Says that a coupon was sent. When it closes, the list of coupons loads anew. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },

  back() {
    VekApiUI.sendEvent('BackData');
    device.windows.close();
  },

  onKeyBackCall(): boolean {
    VekApiUI.sendEvent('BackData');
    return true;
  },
});
