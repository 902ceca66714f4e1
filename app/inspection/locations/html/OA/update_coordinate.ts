import { definePage, html, type ServerRecord, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { createCityChooser } from '../../../../pickers/shared/cityChooser';
import { positionCard } from '../../_positions';
import { State } from '../../_proposals';

let stores: List<ServerRecord>;

function stateOf(store: ServerRecord) {
  const state = text(store, 'STATE');
  const isOpen = state === State.waiting;
  return state
    ? html`<div class="state ${isOpen && 'open'}">${isOpen ? '审批坐标' : '查看记录'}<i class="row-go"></i></div>`
    : undefined;
}

/** The stores with their positions on the map. Some stores have a new position that waits for head office. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInputSlide: false });
    const city = createCityChooser(() => stores.reload());
    stores = list({
      service: 'keloBrelService.service.QueryPosAddressRecordsService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, search }) => ({
        departmentName: search.trim(),
        departmentTown: city.code(),
        pageindex,
        pagesize,
      }),
      fields: (store) => ({ card: positionCard(store, stateOf(store)) }),
    });
  },

  /** The page of a store calls this once the store's position is decided. */
  refresh: () => stores.reload(),

  toDepotSummaryMonth(store: ServerRecord) {
    if (!text(store, 'STATE')) return void VekApiUI.showToast('当前店铺暂无记录');
    const content = 'html/OA/update_coordinate_details';
    const params = { title: '审批店铺坐标', content, depot_id: text(store, 'DEPARTMENT_ID') };
    VekApiUI.openWindow('base', 'depot_summary_month', params);
  },
});
