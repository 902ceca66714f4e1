import { $, Dates, definePage, lineChart, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, list, number, onPull, record, rowsOf, text, today } from 'kit';
import { slotTabs } from '../_slots';

const path = 'mira-service-mobile/api/mobile/entershop';
const shopIds = VekApi.getLoginUser().DEPARTID ?? '';

/** Turns the server's points into the lines of the chart. The server sorts the points by day, not by line. */
function linesOf(points: ServerRecord[]): object[] {
  const lines = new Map<string, number[]>();
  for (const point of points) {
    const name = text(point, 'typeName');
    lines.set(name, [...(lines.get(name) ?? []), number(point, 'num')]);
  }
  return [...lines].map(([name, data]) => ({ name, type: 'line', data }));
}

/** The share of visitors who bought something. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    slotTabs();
    page.drawTrend();
    const ranking = list({
      service: `${path}/page/conversion`,
      pageSize: 10,
      query: ({ page: pageIndex, size: pageSize, dates, tab: timeType, sort }) => ({
        orderColumn: sort.by || 'CONVERSION',
        orderType: sort.raise === '1' ? 'DESC' : 'ASC',
        pageIndex,
        pageSize,
        shopIds,
        startDate: dates.start,
        endDate: dates.end,
        timeType,
      }),
      fields: (row, at) => ({ nth: at + 1, name: text(row, 'CLERK_NAME', 'DEPARTMENT_NAME') }),
      loaded: ({ rows }) => void (text(rows[0], 'DEPARTMENT_NAME') && $('.head-name').text('店铺')),
    });
    onPull(() => ranking.reload());
  },

  /** Shows the last fifteen days, whatever period the table below has. */
  drawTrend() {
    record({
      service: `${path}/data/conversion`,
      at: '.chart-part',
      query: { startDate: dayOf(Dates.addDays(new Date(), -15)), endDate: today(), timeType: '0', shopIds },
      fields: ({ summary }) => ({
        enterNum: text(summary, 'enterNum'),
        rate: text(summary, 'conversion') && `（转化率：${number(summary, 'conversion', 1).toFixed(1)}%）`,
      }),
      loaded({ dateList, dataDetailList }) {
        const lines = linesOf(rowsOf(dataDetailList));
        if (!lines.length) return void $('.chart').replaceWith('<div class="nodata">暂无数据</div>');
        const option = lineChart(['进店人数', '消费人数'], dateList, lines);
        void VekApiUI.createEchartObj('countTrendChart', '.chart', option);
      },
    });
  },

  /** Resets the direction of the other columns: a column always begins in descending order when it is chosen. */
  resetOthers(_raise: string, head: JQuery) {
    head.siblings('.order-item').find('[raise]').attr('raise', '1');
  },
});
