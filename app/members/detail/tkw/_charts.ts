/*
 * Draws a member's spending as two bar charts, one by year and one by month, each filled by its
 * own request. A point's `date` keeps the server's key, which `onCreateEchartObj` hands to
 * `onChartClick` together with the chart's name. From these two the range of the tapped bar is
 * worked out and the purchases are opened for it.
 */
import { Dates, definePage, type ServerRecord, VekApi } from 'core';
import { number, rowsOf, text } from 'kit';
import { drawBars, lastYears, type Point, thisYear, yearColumns } from '../_chartKinds';
import { monthsFailed, yearsFailed } from '../_charts';
import { openAbout, vip_id } from '../_member';
import { fillSection } from '../_section';

/**
 * The rows may come directly or wrapped in a field `date`.
 */
const rowsIn = (data: ServerRecord | null) => rowsOf(data?.date ?? data);
const keyOf = (row: ServerRecord) => text(row, 'year', 'date_type');

function monthColumns(rows: ServerRecord[]): Point[] {
  if (!rows.length) {
    // Runs from eleven months ago (`at` 0) to this month (`at` 11). These points have no `date`,
    // as nothing was bought.
    return Array.from({ length: 12 }, (_, at) => ({ label: Dates.format(Dates.addMonths(new Date(), at - 11), 'MM'), value: 0 }));
  }
  // Turns 2024-03 into 202403 and 2024-11 into 202411, so that the months sort as numbers, also
  // across years.
  const order = (row: ServerRecord) => VekApi.getFloatValue(text(row, 'date_type').replace('-', ''));
  return rows
    .sort((a, b) => order(a) - order(b))
    .map((row) => ({
      label: /^\d{4}-(\d\d)$/.exec(keyOf(row))?.[1] ?? String(VekApi.getFloatValue(keyOf(row))),
      value: number(row, 'history_sale_sum'),
      date: keyOf(row),
    }));
}

const initVipSaleChart = (name: string, place: JQuery, columns: Point[]) =>
  drawBars(name, place, columns, {
    color: ['#CAB47B'],
    xAxis: { axisLabel: { interval: 0 } },
    yAxis: { show: true, axisLabel: { show: true } },
    series: { label: { show: false } },
  });

/**
 * Without dates, the list of purchases falls back to its own twelve months.
 */
const toVipOrders = (more?: ServerRecord) =>
  openAbout('vipOrderWin', '消费记录', 'html/vip/order/list', { eventName: 'onvipOrderChange', ...more });

/** What a member spent, by year and by month. A tap on a bar opens the purchases behind it. */
export const saleCharts = definePage({
  getVipSale() {
    void fillSection({
      at: '.years',
      service: 'MiraBrelService.Vip.QueryVipYearContributionService',
      params: { vip_id, ...lastYears() },
      failed: yearsFailed,
      show(data, place) {
        const years = rowsIn(data).map((row) => ({
          year: VekApi.getFloatValue(keyOf(row)),
          value: number(row, 'history_sale_sum'),
        }));
        initVipSaleChart('yearSalesChart', place, yearColumns(years, ''));
      },
    });
    void fillSection({
      at: '.months',
      service: 'MiraBrelService.Vip.QueryVipMonthContributionService',
      params: { vip_id, year: thisYear() },
      failed: monthsFailed,
      show: (data, place) => initVipSaleChart('mothSalesChart', place, monthColumns(rowsIn(data))),
    });
  },

  onCreateEchartObj(chart: { on(event: 'click', listener: (tap: { data?: Point }) => void): void }, name: string) {
    chart.on('click', ({ data }) => saleCharts.onChartClick(name, text(data, 'date')));
  },

  onChartClick(name: string, date: string) {
    const isYear = name === 'yearSalesChart';
    // The key is completed to a first day: 2023 becomes 2023-01-01 and 2024-03 becomes 2024-03-01.
    // The name of the year chart decides which, so it must stay the same as in `getVipSale`.
    const first = VekApi.getDate(isYear ? `${date}-01-01` : `${date}-01`);
    // A bar whose key gives no day opens nothing.
    if (!first) return;
    const { start, end } = isYear ? Dates.getCurYearRange(first) : Dates.getCurMonthRange(first);
    toVipOrders({ dateType: '4', begDate: start, endDate: end });
  },

  toAllOrders: () => toVipOrders(),
});
