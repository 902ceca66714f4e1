/*
 * Gives the analysis pages the parameters they open with. The dates are worked out once, when the
 * module loads, and run from 30 days back up to today.
 */
import { day } from '../../../backoffice/server/days';
import type { Openings } from '../../../tools/tour';

/**
 * These names are the ones that the details page reads with `getParameter`.
 */
const behind = {
  depot_id: '101',
  data_type: '4',
  beg_date: day(-30),
  end_date: day(),
  vip_type_id: '52',
};
const lastMonth = { dateType: '4', begDate: day(-30), endDate: day() };

export const openings: Openings = {
  'html/vip/vip_analysis': [
    { name: 'store', title: 'VIP分析', params: lastMonth },
    { name: 'lost', title: 'VIP分析', params: lastMonth, taps: ['流失'] },
    { name: 'office', title: 'VIP分析', user: 'office', params: lastMonth },
  ],
  'html/vip/vip_analysis_details': { title: '会员列表', params: behind, taps: ['[aria-label="更多"]'] },
  'html/vip/vip_analysis_list': {
    title: '金卡会员',
    params: { clerkId: '-2', date: `${day(-30)},${day()}`, qryName: '53' },
  },
};
