import { definePage, VekApiUI } from 'core';
import { showReceived } from '../../../_receiving';

/** What is on its way to the store, and what has arrived. */
export const page = definePage({
  ready: () => void VekApiUI.onWindowShow(showReceived().doSearch),
});
