/*
 * Lists the page openings for the tour, with the texts to tap; named entries show a page in
 * another state.
 */
import type { Openings } from '../../../tools/tour';

export const openings: Openings = {
  'html/brand/sale': { title: '品牌销售', taps: ['本月'] },
  'html/clerk/sales_rank': [
    { title: '导购销售排行', taps: ['区域'] },
    { name: 'month', title: '导购销售排行', taps: ['今日', '本月'] },
  ],
  'html/clerk/performance': [
    { title: '我的提成', taps: ['上月'] },
    { name: 'sales', title: '我的提成', taps: ['销售提成'] },
  ],
};
