/*
 * Asks a service for sales and target in a period, on behalf of the signed-in user. The two sums
 * are used twice: as money texts in the fields, and as numbers in the bar chart that `loaded`
 * draws.
 */
import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { money, number, record, text } from 'kit';

/** A report with all that reports have: a period, figures and a chart. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const { USERID: user_id, DEPARTID: depot_ids } = VekApi.getLoginUser();
    record({
      service: 'MiraBrelService.indicator_analysis.QueryIndicatorSaleGeneralService',
      // Both ends count as whole days, so equal start and end dates still span 00:00:00 to
      // 23:59:59.
      query: ({ dates }) => ({ beg_date: `${dates.start} 00:00:00`, end_date: `${dates.end} 23:59:59`, user_id, depot_ids }),
      fields: (figures) => ({ sold: money(text(figures, 'sale_sum')), target: money(text(figures, 'plan_sum')) }),
      loaded: page.drawChart,
    });
  },

  drawChart(figures: ServerRecord) {
    void VekApiUI.createEchartObj('sales', '#chart', {
      grid: { top: 16, right: 16, bottom: 32, left: 72 },
      xAxis: { type: 'category', data: ['销售额', '目标'] },
      yAxis: { type: 'value' },
      series: [{ type: 'bar', barMaxWidth: 48, data: [number(figures, 'sale_sum'), number(figures, 'plan_sum')] }],
    });
  },
});
