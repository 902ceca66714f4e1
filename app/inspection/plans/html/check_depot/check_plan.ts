/*
 * Lists the stores where a plan can be carried out, with their distance and last visit, and passes
 * a chosen store on to the page of the plan's items.
 */
import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, text } from 'kit';
import { nearbyStores } from '../../../shared/nearbyStores';

const { plan_id, info } = device.page.params;

/** The stores of a plan, the nearest first. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.plan-name').text(`巡店计划：${text(info, 'title')}`);
    nearbyStores({
      service: 'MiraBrelService.checkDepot.PageQueryCheckPlanDepotListService',
      params: () => ({ plan_id }),
      search: 'query_search',
      fields(store) {
        // The unit is cut off so that the rest can be tested as a number: "350米" becomes "350" and
        // is shown as "350米" again. Text that isn't a number leaves the distance blank.
        const metres = text(store, 'depot_distance').replace(/米$/, '');
        const distance = Vek.isNumber(metres) ? `${Vek.getFloatValue(metres)}米` : '';
        return { distance, last: dayOf(text(store, 'last_time')) };
      },
    });
  },

  toCheckPlanItems(depot_info: ServerRecord) {
    const params = { title: '巡店内容', plan_id, depot_info, department_id: text(depot_info, 'department_id'), eventName: '' };
    VekApiUI.openWindow('base', 'check_plan_items', { content: 'html/check_depot/check_plan_items', ...params });
  },
});
