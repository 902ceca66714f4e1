import { definePage, VekApiUI } from 'core';

/** A page of the app from which tests open the shared pop-ups. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },
});
