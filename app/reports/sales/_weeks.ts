import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { number, record, request, rowsOf, text } from 'kit';
import { thisMonth } from './_scope';
import templates from './_weeks.html';

$(document.body).append(templates);

interface Week {
  label: string;
  sales: number | null;
  /** The sales in percent of the week's target. */
  completion: number | null;
}

interface WeekOptions {
  service: string;
  /** The parameters that say whose sales are wanted. The days are always those of this month. */
  query: () => ServerRecord;
  hasTargets: boolean;
}

const weeksOnScreen = 15;

/**
 * The chart's data for a week; a week without days leaves a gap. The days stand in two lines, so that six weeks fit beside
 * each other.
 */
function weekOf(row: ServerRecord): Week {
  const days = text(row, 'weekTime');
  if (!days) return { label: '', sales: null, completion: null };
  const [sales, target] = [number(row, 'saleSums'), number(row, 'indicatorSum')];
  const completion = target ? Vek.getFloatValue((sales / target) * 100) : 0;
  return { label: `{number|第${text(row, 'toWeek')}周}\n(${days.replace('~', '~\n')})`, sales, completion };
}

/** An axis with five equal steps up to a round number. */
function axis(name: string, values: (number | null)[], least: number) {
  const max = Vek.getRoundNum(Math.max(...values.map(Number)), least);
  return { type: 'value', name, nameGap: 24, min: 0, max, interval: max / 5, axisLabel: { fontSize: 10 } };
}

function chartOf(weeks: Week[], hasTargets: boolean) {
  const [sales, completions] = [weeks.map((week) => week.sales), weeks.map((week) => week.completion)];
  const { color } = getComputedStyle(document.body);
  // The bars are pale, because the rates are written across them.
  const itemStyle = { opacity: hasTargets ? 0.35 : 1 };
  const bars = { name: '销售额', type: 'bar', silent: true, barMaxWidth: 28, itemStyle, data: sales };
  const line = {
    name: '完成率',
    type: 'line',
    yAxisIndex: 1,
    silent: true,
    smooth: true,
    lineStyle: { width: 1 },
    label: { show: true, position: 'top', formatter: '{c}%', fontSize: 10, color },
    labelLayout: { moveOverlap: 'shiftY' },
    data: completions,
  };
  return {
    grid: { top: 48, right: 4, bottom: 8, left: 4, containLabel: true },
    xAxis: {
      type: 'category',
      data: weeks.map(({ label }) => label),
      axisLine: { show: false },
      axisLabel: { interval: 0, fontSize: 10, lineHeight: 14, rich: { number: { color } } },
    },
    yAxis: [axis('销售额(元)', sales, 10_000), ...(hasTargets ? [axis('完成率(%)', completions, 100)] : [])],
    series: hasTargets ? [bars, line] : [bars],
  };
}

/** Shows this month's sales by week in the page's `<div class="weeks record"></div>`. */
export function weekChart({ service, query, hasTargets }: WeekOptions) {
  function drawChart(weeks: ServerRecord[]): void {
    const chart = $('.weeks-chart').css('width', `${Math.max(1, weeks.length / weeksOnScreen) * 100}%`);
    // Scrolls to the latest weeks.
    chart.parent().scrollLeft(chart.width()!);
    void VekApiUI.createEchartObj('monthSaleChart', chart, chartOf(weeks.map(weekOf), hasTargets));
  }

  const shown = record({
    at: '.weeks',
    row: 'weeks',
    async service(params) {
      const result = await request(service, params);
      return { ...result, data: { weeks: rowsOf(result.data) } };
    },
    query: () => ({ ...query(), ...thisMonth() }),
    fields: ({ weeks }) => ({ count: weeks.length, isEmpty: !weeks.length }),
    loaded({ weeks }) {
      $('.card-head:has(+ .weeks)').toggleClass('dn', !weeks.length);
      if (weeks.length) drawChart(weeks);
    },
  });
  definePage({ getVipMonthSale: () => shown.restart() });
  return shown;
}
