import { definePage, VekApiUI } from 'core';
import { showStoreChange } from '../../applications/_storeChange';

/** An application to move a clerk, only to be read. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showStoreChange();
  },
});
