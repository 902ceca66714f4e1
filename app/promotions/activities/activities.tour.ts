/*
 * Gives the openings of the promotion pages for the tour, each with the title and params that the
 * page would get from the window before it. A page with several states has a list of openings.
 */
import type { Openings } from '../../../tools/tour';

const ofItem = (item_id: string, promotions_id: string) => ({ item_id, promotions_id, mode_type: '0' });

export const openings: Openings = {
  'html/promotion/list': { title: '查促销' },
  'html/promotion/detail': [
    { title: '组合优惠', params: { ...ofItem('74202', '7302'), mode_name: '组合优惠', remark: '主款与辅款各一件起，按套计算' } },
    { name: 'whole', title: '新会员赠礼', params: { ...ofItem('74205', '7304'), mode_name: '新会员赠礼' } },
  ],
  'html/promotion/s_detail': {
    title: '商场会员日',
    // The id comes from the records, and `mode_type` 1 is the code that the promotion list uses
    // for the mall.
    params: ({ mallActivities }) => ({ item_id: mallActivities[0].id, mode_type: '1' }),
  },
  'html/promotion/active_setting': { title: '活动配置', params: ofItem('74201', '7301') },
  'html/promotion/zd_vip': { title: '指定VIP', params: ofItem('74208', '7307') },
  'html/promotion/zd_date': { title: '指定执行日期', params: ofItem('74208', '7307') },
};
