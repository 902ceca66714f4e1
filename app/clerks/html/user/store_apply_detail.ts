import { definePage, VekApiUI } from 'core';
import { showStoreChange } from '../../applications/_storeChange';
import { waiting } from '../../applications/_tabs';

/** An application to move a clerk, read-only. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showStoreChange(device.page.params.state !== waiting);
  },
});
