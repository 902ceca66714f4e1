import { sliceColors } from './sliceColors';

interface Share {
  name: string;
  value: number;
  color?: string;
}

/**
 * What the chart library draws shares from: a ring, with room for their sum. The names stand in the table beside or below
 * it, with marks in the same colours. In the page:
 *
 *     <div class="ring-chart"><div class="chart"></div><div class="ring-sum">总销售额<b class="figure">30.35万元</b></div></div>
 */
export const ring = (shares: Share[]) => ({
  series: [
    {
      type: 'pie',
      radius: ['64%', '85%'],
      minAngle: 5,
      label: { show: false },
      labelLine: { show: false },
      emphasis: { disabled: true },
      data: shares.map(({ name, value, color }, at) => ({
        name,
        value,
        itemStyle: { color: color ?? sliceColors[at % sliceColors.length] },
      })),
    },
  ],
});
