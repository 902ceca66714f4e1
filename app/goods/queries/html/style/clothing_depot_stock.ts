import { definePage, type RequestResult, VekApi } from 'core';
import { list, number, rowsOf, text } from 'kit';
import { drawAreaPage, showTotals } from '../../_areaStock';
import { orSaying, ownStore } from '../../_asking';

const { style_id: stycolver_id, size_id } = device.page.params;

/** The stores or warehouses of a reply. The first entry has the totals. */
const entriesOf = ({ data }: RequestResult) => rowsOf(VekApi.getVal(data?.data, 'depot_details'));

/** How many pieces of one size stores and warehouses can give out. The server sends them all in its first answer. */
export const page = definePage({
  ready() {
    drawAreaPage('在途');
    let asked = 0;
    list({
      service: orSaying('mira-service-mobile/api/mobile/stock/query/bing/nums', '加载列表失败'),
      query: ({ search, tab }) => ({
        // The first request names no page.
        pageIndex: asked++ ? 1 : undefined,
        pagesize: 10,
        depot_id: ownStore(),
        stycolver_id,
        size_id,
        query_str: search,
        method_type: 'GET',
        type: tab,
      }),
      rows: (result) => entriesOf(result).filter((entry) => text(entry, 'department_name') !== '合计'),
      fields: (place) => ({ second: text(place, 'getway_nums') }),
      loaded({ result, list: at }) {
        const [totals] = entriesOf(result);
        showTotals(at, number(totals, 'ava_nums') || '', number(totals, 'getway_nums') || '');
      },
    });
  },
});
