import { $, VekApi, VekApiUI } from 'core';
import { sliceColors } from 'kit';

/** A point without a number leaves its place in the chart empty. */
export interface Point {
  label: string;
  value: number | '';
  [more: string]: unknown;
}

type Options = Record<string, any>;

export const thisYear = (): number => new Date().getFullYear();

/** A screen reader can't read a canvas, so the chart's name lists its points. */
function drawChart(name: string, place: JQuery, points: Point[], options: Options): void {
  const told = points.filter(({ label }) => label).map(({ label, value }) => `${label} ${value}`.trim());
  const chart = $('<div class="chart" role="img">').attr('aria-label', told.join('，'));
  place.empty().append(chart);
  void VekApiUI.createEchartObj(name, chart, options);
}

/** `look` overrides the options of this kind of chart, `series` those of its series. */
type Look = Options & { series?: Options };

function styled(options: Options, series: Options, { series: own, ...look }: Look): Options {
  return { ...VekApi.extend(options, look, true), series: [VekApi.extend(series, own ?? {}, true)] };
}

const axes = (points: Point[], xAxis: Options, yAxis: Options) => ({
  grid: { top: 24, right: 20, bottom: 8, left: 14, containLabel: true },
  xAxis: { type: 'category', data: points.map(({ label }) => label), ...xAxis },
  yAxis: { type: 'value', splitNumber: 3, ...yAxis },
});

const dataOf = (points: Point[]) => points.map(({ label, ...point }) => ({ name: label, ...point }));

export function drawBars(name: string, place: JQuery, points: Point[], look: Look = {}): void {
  const options = axes(points, { axisLine: { show: false } }, { show: false, axisLabel: { show: false } });
  const series = { type: 'bar', barMaxWidth: 32, colorBy: 'data', label: { show: true, position: 'top' }, data: dataOf(points) };
  drawChart(name, place, points, styled(options, series, look));
}

export function drawLine(name: string, place: JQuery, points: Point[], look: Look = {}): void {
  const series = {
    type: 'line',
    smooth: true,
    smoothMonotone: 'x',
    symbol: 'circle',
    areaStyle: { opacity: 0.15 },
    data: dataOf(points),
  };
  drawChart(name, place, points, styled(axes(points, { boundaryGap: false }, {}), series, look));
}

export function drawRadar(name: string, place: JQuery, points: Point[], least: number): void {
  const max = Math.max(least, ...points.map(({ value }) => Number(value)));
  drawChart(name, place, points, {
    radar: {
      shape: 'circle',
      radius: '70%',
      indicator: points.map(({ label }) => ({ name: label, max })),
      splitLine: { show: false },
      splitArea: { show: true, areaStyle: { color: ['#eceef3', '#f5f6f8'] } },
    },
    series: [
      {
        type: 'radar',
        symbolSize: 4,
        areaStyle: { opacity: 0.25 },
        label: {
          show: true,
          position: 'right',
          formatter: ({ value }: { value: unknown }) => (Number(value) ? String(value) : ''),
        },
        data: [{ value: points.map(({ value }) => Number(value)) }],
      },
    ],
  });
}

export function drawRing(name: string, place: JQuery, points: Point[], look: Look): void {
  if (!points.length) return void place.html('<div class="nodata">暂无数据</div>');
  const options = {
    color: sliceColors,
    legend: { bottom: 4, left: 'center', itemWidth: 14, itemHeight: 14, selectedMode: false },
  };
  const series = {
    type: 'pie',
    name: '消费结构',
    // On a small phone there is little room beside the ring, so the labels are small.
    label: { overflow: 'none', fontSize: 10, distanceToLabelLine: 2 },
    labelLine: { length2: 2 },
    data: dataOf(points),
  };
  drawChart(name, place, points, styled(options, series, look));
}

/** Years with their sums, the earliest first, in at least five columns. Without any sums, the last five years stand empty. */
export function yearColumns(years: { year: number; value: number }[], unit: string): Point[] {
  if (!years.length) return [4, 3, 2, 1, 0].map((back) => ({ label: `${thisYear() - back}${unit}`, value: '' }));
  const columns = years
    .sort((a, b) => a.year - b.year)
    .map(({ year, value }) => ({ label: `${year}${unit}`, value, date: year }));
  return [...columns, ...Array.from({ length: 5 - columns.length }, (): Point => ({ label: '', value: '' }))];
}

/** Asks for this year and the five before it. */
export const lastYears = () => ({ begin_year: thisYear() - 5, end_year: thisYear(), year: thisYear() });
