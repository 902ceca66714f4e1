/*
 * Opens the two pickers for the tour with the first member of the database, each once as it is and
 * once with the filter tapped.
 */
import type { Openings, Records } from '../../../../tools/tour';

const member = (db: Records) => ({ vip_id: db.members[0].id });

export const openings: Openings = {
  'html/vip/add_shop': [
    { title: '添加商品', params: member },
    { name: 'filter', title: '添加商品', params: member, taps: ['筛选'] },
  ],
  'html/vip/check_service': [
    { title: '服务话术', params: member },
    { name: 'filter', title: '服务话术', params: member, taps: ['筛选'] },
  ],
};
