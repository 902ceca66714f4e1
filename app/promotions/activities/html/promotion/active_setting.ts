import { definePage, VekApiUI } from 'core';
import { list } from 'kit';
import { itemKey, pageKeys } from '../../_item';

/** What a customer has to buy in a promotion, and what she gets for it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({ service: 'B8YX', pageSize: 20, query: (asked) => ({ ...pageKeys(asked), ...itemKey() }) });
  },
});
