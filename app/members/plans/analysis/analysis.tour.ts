/*
 * Lists the states in which the two analysis pages are opened: as they start, and after the given
 * taps.
 */
import type { Openings } from '../../../../tools/tour';

export const openings: Openings = {
  'html/reorder/plan_analysis': [
    { title: '返单分析', user: 'manager' },
    { name: 'own period', title: '返单分析', user: 'manager', taps: ['本年', '自定义'] },
  ],
  'html/reorder/analysis': [
    { title: '返单计划分析', user: 'manager', taps: ['筛选', '确定'] },
    { name: 'filter', title: '返单计划分析', user: 'manager', taps: ['筛选'] },
  ],
};
