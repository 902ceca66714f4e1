/*
 * Shows the sizes, the sales situation and a chart of sales and stock for one style colour. The
 * product head holds which colour that is. When it switches, the size table is given the new code,
 * while the other two blocks restart and ask the head for it in their query. A pull refreshes all
 * four blocks.
 */
import { definePage, onSaleApply, type ServerRecord, Vek, VekApiUI } from 'core';
import { number, onPull, oneAtATime, record, text } from 'kit';
import { type ProductHead, productHead } from '../../../shared/productHead';
import { orSaying, ownStore } from '../../_asking';
import { chart } from '../../_chart';
import { skuTable } from '../../_skuTable';

const { stycolver_id: firstId = '' } = device.page.params;
const services = 'com.kelo.app.service.sale';
const failed = '获取目前情况失败';

let head: ProductHead;

/**
 * The axis labels count down by position: the first record gets 14, the fifteenth 0. The records
 * are therefore drawn in the order in which they come.
 */
function stockSaleChart(days: ServerRecord[]) {
  const line = (name: string, field: string) => ({ name, type: 'line', data: days.map((day) => number(day, field)) });
  return {
    title: { subtext: '单位：件', right: 12, top: -8, subtextStyle: { fontSize: 12 } },
    legend: { orient: 'vertical', left: 12, top: 0, selectedMode: false },
    tooltip: { trigger: 'axis' },
    grid: { left: 40, right: 40, bottom: 40 },
    xAxis: { type: 'category', boundaryGap: false, data: days.map((_, at) => 14 - at), axisLabel: { rotate: 45, fontSize: 10 } },
    yAxis: { type: 'value', minInterval: 1 },
    series: [line('销售', 'sales_nums'), line('库存', 'stock_nums')],
  };
}

/** What the store has got, sold and left of a style colour. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // A function, so that each request reads the code that the head has at that moment.
    const query = () => ({ depot_id: ownStore(), stycolver_id: head.id() });
    head = productHead(firstId, {
      hasDescription: true,
      // Uses blocks that are declared further down, so it must not run before ready has made them.
      // A call from within productHead itself would throw.
      switched(goods) {
        void sizes.show(text(goods, 'STYCOLVER_ID'));
        for (const figures of [situation, course]) void figures.restart();
      },
    });
    const sizes = skuTable({
      service: `${services}.QueryStyCoInfoService`,
      query: { depot_id: ownStore() },
      rows: ({ data }) => Vek.getVal(Vek.getJson(data), 'clothing'),
      totals: { DEPOT_STOCK_NUM: 'stock_num', SALE_NUM: 'bill_num', transit_num: 'transit_num' },
    });
    // The table's own query names only the store, so the first colour has to be passed here, as
    // later ones are in switched.
    void sizes.show(firstId);
    const situation = record({
      service: orSaying(`${services}.QuerySalesInfoService`, failed),
      query,
      at: '.situation',
      row: 'situation',
      empty: '暂无数据',
    });
    const course = chart({
      name: 'stockSaleChart',
      at: '.course',
      service: orSaying(`${services}.QuerySaleAndStockService`, failed),
      query,
      option: stockSaleChart,
    });
    // All blocks of the page tell of the same stock, so they are read anew together.
    onPull(() => [head, sizes, situation, course].forEach((block) => void block.refresh()));
  },

  salesInfo: oneAtATime(() => onSaleApply(head.id())),
});
