/*
 * Maps community page paths to the titles, users and parameters they are opened with, either fixed
 * or computed from the given reports and stores.
 */
import type { Openings } from '../../../tools/tour';

const title = '销售圈(店铺日报)';

export const openings: Openings = {
  'html/community/sale_completion': [{ title: '销售圈' }, { name: 'manager', user: 'manager', title: '销售圈' }],
  'html/community/sale_depot_completionold': { user: 'manager', title, params: { rightBtnIcon: 'icon-f005' } },
  'html/community/sale_depot_completion': {
    title,
    // Needs a shared report with at least one rival and a store whose `id` equals its `storeId`;
    // without either this throws, as `!` checks nothing at run time.
    params({ storeReports, stores }) {
      const { id: sid, storeId, date } = storeReports.find(({ shared, rivals }) => shared && rivals.length)!;
      const depot_name = stores.find(({ id }) => id === storeId)!.name;
      return { sid, depot_id: storeId, date, depot_name, action: 'edit' };
    },
  },
  'html/community/sales_circle': { title: '销售圈' },
  'html/community/sales_circle_comment': { params: ({ storeReports }) => ({ sale_circle_id: storeReports[0]!.id }) },
};
