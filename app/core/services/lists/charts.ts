import { format } from '../../runtime/dates';
import { Vek } from '../../runtime/Vek';

const labels = { fontSize: 10 };

/** The chart library's options for a line chart: the names of the lines, the days below them, and the lines themselves. */
export const lineChart = (names: string[], days: string[], series: object[]) => ({
  color: ['#37A2DA', '#67E0E3', '#FFDB5C', '#FF9F7F', '#E062AE', '#FF9190', '#4aaff7'],
  legend: { data: names, top: 0, itemWidth: 14, itemHeight: 7 },
  grid: { left: 10, right: 10, top: 30, bottom: 30, containLabel: true },
  xAxis: {
    type: 'category',
    boundaryGap: false,
    data: days,
    axisTick: { show: true },
    axisLine: { show: true, lineStyle: { width: 1 } },
    splitLine: { show: false },
    axisLabel: {
      ...labels,
      rotate: 40,
      formatter(value: string): string {
        const date = Vek.getDate(value);
        return date ? format(date, 'MM-dd') : value;
      },
    },
  },
  yAxis: { type: 'value', axisLine: { show: true }, splitLine: { lineStyle: { color: '#eee' } }, axisLabel: labels },
  series,
});
