import { Brel, definePage, VekApiUI } from 'core';
import { list, text } from 'kit';
import type { PatrolItem } from '../../_questions';

const { department_id, depot_info } = device.page.params;

/** The items that an inspector checks in a store without a plan. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list<PatrolItem>({
      service: Brel.checkDepot.getDepotQuestionItems,
      query: ({ search }) => ({ department_id, search }),
      fields: (item) => ({ title: text(item, 'TITLE', 'NAME') }),
    });
  },

  /** Opens what was found for this item in the store. The server may also list a plan here. */
  openItem(info: PatrolItem) {
    const [ch_item_id, plan_id] = [text(info, 'CH_ITEM_ID'), text(info, 'plan_id')];
    const what = ch_item_id ? { title: '自由巡店', ch_item_id } : { title: '计划巡店', plan_id };
    if (!ch_item_id && !plan_id) return;
    const params = { ...what, content: 'html/check_depot/colligation_check_detail', info, department_id, depot_info };
    VekApiUI.openWindow('base', 'colligation_check_free', params);
  },
});
