/*
 * Lists the nearby places that hold one SKU, page by page, with the search text and the tab sent
 * along in each query. The totals above the list come from the rows themselves.
 */
import { definePage } from 'core';
import { list, text } from 'kit';
import { drawAreaPage, showTotals } from '../../_areaStock';
import { ownStore } from '../../_asking';

const { clothing_id } = device.page.params;

/** What the stores and warehouses nearby hold of a SKU. */
export const page = definePage({
  ready() {
    drawAreaPage('目前');
    list({
      service: 'keloBrelService.clothing.QueryClothingAreaStockService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, search, tab }) => ({
        pageindex,
        pagesize,
        depot_id: ownStore(),
        clothing_id,
        query_search: search,
        type: tab,
      }),
      fields: (place) => ({ second: text(place, 'nums') }),
      loaded({ page: pageNumber, rows: [first], list: at }) {
        // The totals are taken from the first row of page 1, so later pages leave them alone.
        if (pageNumber === 1) showTotals(at, text(first, 'DEPOT_AVA_STOCK_TOTAL'), text(first, 'DEPOT_NOW_STOCK_TOTAL'));
      },
    });
  },
});
