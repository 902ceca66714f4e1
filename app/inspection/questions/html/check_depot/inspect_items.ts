/*
 * Lists the items that can be inspected in a store and opens the problems of the one that is
 * tapped. The store comes from the page's parameters and is passed on with the item.
 */
import { $, Brel, definePage, Vek, VekApiUI } from 'core';
import { list, text } from 'kit';
import { storeName } from '../../../shared/stores';
import type { PatrolItem } from '../../_questions';

const { department_id, info } = device.page.params;

/** The items that an inspector can check in a store. Each item leads to its problems. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.store-name').text(storeName(info));
    list<PatrolItem>({
      service: Brel.checkDepot.getDepotQuestionItems,
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize }),
      // An item without a numeric rid is ranked by its place, counted from 1: index 0 gives 1.
      fields: (item, index) => ({ rank: Vek.isNumber(text(item, 'rid')) ? text(item, 'rid') : index + 1 }),
    });
  },

  toItemQuestions(item: PatrolItem) {
    const params = { title: text(item, 'NAME'), ch_item_id: text(item, 'CH_ITEM_ID'), info: item, department_id };
    VekApiUI.openWindow('base', 'inspect_questions', { content: 'html/check_depot/inspect_questions', ...params });
  },
});
