import { definePage, VekApiUI } from 'core';
import { list } from 'kit';
import { itemKey, pageKeys } from '../../_item';

/** What must be bought in a promotion, and what the customer gets for it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({ service: 'B8YX', pageSize: 20, query: (asked) => ({ ...pageKeys(asked), ...itemKey() }) });
  },
});
