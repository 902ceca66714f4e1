import type { EChartsCoreOption as ChartOption, EChartsType as Chart, registerMap } from 'echarts/core';
import $ from 'jquery';
import { registry } from '../../runtime/page';
import { loadScript } from '../../runtime/start';

/** The functions of the chart library that pages use. */
export interface Charts {
  init(element: HTMLElement): Chart;
  registerMap: typeof registerMap;
}

declare global {
  // eslint-disable-next-line no-var
  var echarts: Charts;
}

/** The page's charts by name. */
const _ecobjs = new Map<string, Chart>();
let library: Promise<Charts> | undefined;

/** Loads the chart library, only in pages with charts, because it is large. */
export function initEchart(callback?: (charts: Charts) => void): Promise<Charts> {
  library ??= new Promise((resolve) => loadScript(['script/echarts.js'], () => resolve(globalThis.echarts)));
  if (callback) void library.then(callback);
  return library;
}

const hasMap = (option: ChartOption) => [option.series].flat().some((series: any) => series?.type === 'map');

/**
 * Draws a chart, in place of an earlier one with this name. The chart follows the size of its element. If the page has
 * a function `onCreateEchartObj`, it is called with each new chart, and can listen for taps there.
 *
 * A series `{ type: 'map', map: 'china' }` draws the provinces, named without their kind: "浙江", "内蒙古".
 */
export async function createEchartObj(
  name: string,
  el: string | Element | JQuery,
  option: ChartOption,
): Promise<Chart | undefined> {
  const { init } = await initEchart();
  if (hasMap(option)) await loadScript(['script/provinces.js']);
  const element = $(el as string)[0];
  // The page may have removed the element while the library was loading.
  if (!element) return undefined;
  _ecobjs.get(name)?.dispose();
  const chart = init(element);
  _ecobjs.set(name, chart);
  chart.setOption(option);
  const sizes = new ResizeObserver(() => {
    if (chart.isDisposed()) sizes.disconnect();
    else if (chart.getWidth() !== element.clientWidth || chart.getHeight() !== element.clientHeight) chart.resize();
  });
  sizes.observe(element);
  registry.onCreateEchartObj?.call(chart, chart, name);
  return chart;
}

export function disPoseEchartObj(): void {
  for (const chart of _ecobjs.values()) chart.dispose();
  _ecobjs.clear();
}
