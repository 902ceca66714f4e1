/*
 * Tells the tour how to open the invitation pages: with which title, user, parameters and taps.
 * Fixed parameters are plain objects, while those that depend on the data are functions of the
 * records.
 */
import type { Openings, Records } from '../../../../tools/tour';
import { day } from '../../../../backoffice/server/days';

const month = { start_date: day(-60), end_date: day() };
/**
 * Takes the last invitation of store 101. Without one, at(-1) gives undefined and reading memberId
 * throws.
 */
const invited = (db: Records) => ({ vip_id: db.invitations.filter(({ storeId }) => storeId === '101').at(-1)!.memberId });

export const openings: Openings = {
  'html/vip/invite/index': [
    { name: 'entry', title: '会员邀约', params: invited },
    {
      name: 'saved',
      title: '会员邀约',
      params: invited,
      taps: ['预约到店', '确定'],
    },
  ],
  'html/vip/invite/invite_manage': [
    { name: 'clerk', title: '邀约管理', params: { ...month, timeValue: '3' } },
    { name: 'office', title: '邀约管理', user: 'office', params: { ...month, timeValue: '3' } },
  ],
  'html/vip/invite/invite_transfer': { title: '邀约管理', user: 'manager', params: month },
  'html/vip/invite/invite_vip': { title: '邀约中会员列表', user: 'manager' },
  'html/vip/invite/invite_vip_list': { title: '邀约购买会员', user: 'manager', params: month },
  'html/vip/invite/invite_orders': { title: '邀约购买详情', user: 'manager', params: month },
};
