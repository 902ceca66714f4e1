/*
 * Lists for each page the ways to open it: the title, the parameters and, where needed, the user
 * and the edition. A page with several openings has a list, in which the further ones carry a name
 * to tell them apart.
 */
import type { Openings } from '../../../tools/tour';

const today = new Date().toLocaleDateString('sv');
const store = { user: 'manager', params: { role_id: '1' } };
/**
 * The page reads its query from datas, but takes the roleId beside it when it opens a day, so both
 * are given.
 */
const ofChannel = (queryType: string, dateType: string, period: Record<string, string>) => ({
  datas: { dateType, userId: '3001', depotId: '101', ...period, queryType, roleId: '0' },
  roleId: '0',
});

export const openings: Openings = {
  'html/sales_day': [
    { title: '日目标明细', params: { role_id: '0' } },
    { name: 'store', title: '日目标明细', ...store },
  ],
  'html/sales_week': { title: '周目标明细', ...store },
  'html/sales_month': [
    { title: '月目标明细', params: { role_id: '0' } },
    { name: 'store', title: '月目标明细', ...store },
  ],
  'html/sales_year': { title: '年目标明细', ...store },
  'html/channel_performance': [
    { title: '月目标明细', edition: 'ruvo', user: 'manager', params: { roleId: '1', dateType: '3' } },
    { name: 'day', title: '日目标明细', params: { roleId: '0', dateType: '1', date: today } },
  ],
  'html/performance_complete': [
    {
      title: '每日业绩完成情况',
      params: ofChannel('0', '3', { year: today.slice(0, 4), month: today.slice(5, 7) }),
    },
    { name: 'orders', title: '订单列表', params: ofChannel('0', '1', { date: today }) },
  ],
  'html/clerk/sales_analysis': { title: '业绩分析', params: { clerk_id: '3001' } },
  'html/clerk/sales_analysis_day': { title: '日业绩分析', params: { clerk_id: '3001' } },
};
