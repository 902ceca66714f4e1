import { sliceColors } from './sliceColors';

interface Share {
  name: string;
  value: number;
  color?: string;
}

/**
 * The chart library's options for shares as a ring, with room for their sum in the middle. The names belong in a table
 * beside or below the ring, with marks in the same colours. In the page:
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
