import { definePage, VekApiUI } from 'core';
import { list } from 'kit';
import { countGroups } from '../../../shared/groups';

/** The groups of members with their sizes. The server decides which members belong to a group. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({ service: () => countGroups(device.page.params.menuType || 0) });
  },
});
