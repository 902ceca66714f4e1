/*
 * Lists the openings of the analysis pages for the tour: the user, edition, parameters and taps
 * that lead to each state. The constants hold what several entries share, and the entries spread
 * them and add their own.
 */
import { day } from '../../../backoffice/server/days';
import type { Openings } from '../../../tools/tour';

/**
 * Uses the same keys as `chosenPeriod`, which hands the period from page to page.
 */
const lastMonth = { dateType: '4', begDate: day(-30), endDate: day() };
/**
 * The same thirty days back from today, but under the names that the member list takes, so
 * `lastMonth` can't be spread here.
 */
const behind = { title: '消费会员', params: { query_type: '1', beg_date: day(-30), end_date: day(), date_type: '4' } };
const rate = { filter_condition: '12', dateFilter: '1', card_id: '52', role_id: '2001' };
const group = { title: '权益券使用分析', user: 'office' };

/**
 * For the page of one coupon type, the parameters choose the level: none besides the type for
 * companies, `dealer_ids` for stores, `depot_ids` for members.
 */
export const openings: Openings = {
  'html/analysis/vip_sales': [
    { name: 'bought', title: 'VIP分析', user: 'manager', edition: 'tkw', params: lastMonth },
    { name: 'rebought', title: 'VIP分析', user: 'manager', edition: 'tkw', params: lastMonth, taps: ['复购'] },
    { name: 'lost', title: 'VIP分析', user: 'office', edition: 'tkw', params: lastMonth, taps: ['流失'] },
  ],
  'html/analysis/vip_list': [
    { name: 'list', user: 'manager', edition: 'tkw', ...behind },
    { name: 'choosing', user: 'manager', edition: 'tkw', ...behind, taps: ['批量操作', '.row'] },
  ],
  'html/vip/six_rate': { title: 'VIP六大率', user: 'manager' },
  'html/vip/six_vip': { title: '会员列表', user: 'manager', params: rate },
  'html/vip/six_filter': {
    user: 'manager',
    params: { role_id: '2001', timetype: '1', vip_card_id: '52', filters: { query_type: '12' } },
  },
  'html/analysis/coupon_types': { title: '权益券使用分析', params: lastMonth },
  'html/analysis/coupon_type': [
    { name: 'companies', ...group, params: { ...lastMonth, coupontype_id: 'Q00001562' } },
    { name: 'stores', ...group, params: { ...lastMonth, coupontype_id: 'Q00001562', dealer_ids: '11', parent_name: '华东零售' } },
    {
      name: 'members',
      ...group,
      params: { ...lastMonth, coupontype_id: 'Q00001562', depot_ids: '101', parent_name: '湖滨路店' },
    },
  ],
};
