/*
 * Lists, by page path, the title, user and parameters with which store pages are opened. The
 * history detail gives `params` as a function, so `day(-1)` is worked out on the call, not on
 * import.
 */
import type { Openings } from '../../tools/tour';
import { day } from '../../backoffice/server/days';

export const openings: Openings = {
  'html/clerk/clerk_daily': { title: '导购日报' },
  'html/clerk/clerk_daily_search': { user: 'manager', title: '导购日报查询' },
  'html/depot/depot_daily': { user: 'manager', title: '店铺日报' },
  'html/depot/salesan_alysis': { user: 'manager', title: '店员销售分析' },
  'html/store_sign': { title: '进店登记', params: { rightBtnText: '进店登记历史' } },
  'html/store_history': { title: '进店登记历史' },
  'html/store_history_detail': { title: '进店登记历史明细', params: () => ({ date: day(-1) }) },
  'html/conversion': [
    { user: 'manager', title: '进店转化率' },
    { name: 'office', user: 'office', title: '进店转化率' },
  ],
};
