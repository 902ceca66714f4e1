/*
 * Lists the plans and opens the chosen one in a window of its own.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, text } from 'kit';

/** The kinds of stored-value cards that are on offer. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.planList();
  },

  planList: () => list({ service: 'MiraBrelService.drp.precard.PageQueryPosPlanListService' }),

  // Name and period travel with the id, because the detail page takes its heading from these
  // parameters and not from its own queries.
  onThrough: (plan: ServerRecord) =>
    VekApiUI.openWindow('base', 'my_card_plan_detail', {
      title: '购买储值卡',
      content: 'html/kqf/my_card_plan_detail',
      plan_id: text(plan, 'plan_id'),
      headtitle: text(plan, 'plan_name'),
      date: `${text(plan, 'beg_date')}~${text(plan, 'end_date')}`,
    }),
});
