import { $ } from 'core';
import { BarChart, FunnelChart, LineChart, MapChart, PieChart, RadarChart } from 'echarts/charts';
import {
  GridComponent,
  LegendComponent,
  MarkLineComponent,
  TitleComponent,
  TooltipComponent,
  VisualMapComponent,
} from 'echarts/components';
import { init, registerMap, use } from 'echarts/core';
import { CanvasRenderer } from 'echarts/renderers';

use([
  BarChart,
  FunnelChart,
  LineChart,
  MapChart,
  PieChart,
  RadarChart,
  GridComponent,
  LegendComponent,
  MarkLineComponent,
  TitleComponent,
  TooltipComponent,
  VisualMapComponent,
  CanvasRenderer,
]);

/**
 * The app's look for charts. The edition's own colour comes first, then colours that can be told apart from it and
 * stand out on white.
 */
function theme() {
  const style = getComputedStyle(document.documentElement);
  const token = (name: string) => style.getPropertyValue(`--${name}`).trim();
  const small = { color: token('text-2'), fontSize: 12 };
  const line = { lineStyle: { color: token('line') } };
  const axis = { axisLabel: small, axisLine: line, splitLine: line, axisTick: { show: false }, nameTextStyle: small };
  return {
    animation: !$.fx.off,
    animationDuration: 300,
    color: [token('accent'), '#d9730d', '#0d8a7a', '#8a4fc4', '#c43d72', '#5f7f1f', '#2b8fc9', '#8f5f35'],
    textStyle: { fontFamily: token('font') },
    title: { textStyle: { color: token('text'), fontSize: 18, fontWeight: 600 }, subtextStyle: small },
    legend: { textStyle: small, itemWidth: 12, itemHeight: 8 },
    tooltip: { confine: true, textStyle: { color: token('text'), fontSize: 14 } },
    categoryAxis: { ...axis, splitLine: { show: false } },
    valueAxis: { ...axis, axisLine: { show: false } },
    radar: { axisName: small, axisLine: line, splitLine: line, splitArea: { show: false } },
    line: { smooth: false, symbol: 'circle', symbolSize: 6 },
    pie: { label: small },
    map: { itemStyle: { areaColor: token('page'), borderColor: token('text-off') } },
    visualMap: { inRange: { color: [token('accent-soft'), token('accent')] }, textStyle: small },
  };
}

globalThis.echarts = { init: (element) => init(element, theme()), registerMap };
