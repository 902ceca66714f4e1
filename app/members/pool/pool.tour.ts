/*
 * Maps page paths to the ways of opening them: a title, and where needed a user, parameters and
 * taps. A page has either one opening or a list of named ones. Parameters that depend on data are
 * functions of the records, so their ids are looked up in the records passed in, not written here.
 */
import type { Openings, Records } from '../../../tools/tour';

const manager = { user: 'manager' };
/** A clerk of the first store with members and with applications. */
const clerk = ({ poolApplications, users }: Records) => {
  // The first match in the order of `users` wins. Without a match `find` gives undefined and the
  // destructuring throws, so the records need an application whose clerk belongs to store 101.
  const { id, name } = users.find((user) =>
    poolApplications.some(({ clerkId }) => clerkId === user.id && user.storeId === '101'),
  )!;
  return { vip_extend_id: id, vip_extend: name };
};
/**
 * Takes the state first and the records later: `request('0')` yields a function that finds the
 * first change of store 101 in state "0". It throws if there is none.
 */
const request = (state: string) => (db: Records) => {
  const { id, userId } = db.memberChanges.find((one) => one.storeId === '101' && one.state === state)!;
  return { id, user_id: userId, state };
};

const allocation = [
  { name: 'pool', title: '会员分配', ...manager, taps: ['全选'] },
  { name: 'clerks', title: '会员分配', ...manager, taps: ['已分配会员'] },
];
const applying = { name: 'applying', title: '会员分配', ...manager, taps: ['审批申请'] };
const ofClerk = [
  { name: 'unbind', title: '已分配会员详情', ...manager, params: clerk },
  {
    name: 'transfer',
    title: '转移会员列表',
    ...manager,
    // `clerk` has to be called here, since spreading the function itself would add no fields.
    params: (db: Records) => ({ ...clerk(db), isVipTranslate: '1' }),
    taps: ['全选'],
  },
];

export const openings: Openings = {
  'html/vip/vip_fenpei': [...allocation, applying, { name: 'filter', title: '会员分配', ...manager, taps: ['筛选'] }],
  'html/vip/vip_fenpei_tkw': allocation,
  'html/vip/vip_fenpei_vuq': [...allocation, applying],
  'html/vip/vip_fenpei_filter': { edition: 'vuq' },
  'html/vip/vip_fpdg': { title: '分配给导购', ...manager, params: { length: 12, vip_id: '70001' } },
  'html/vip/vip_sp_huiyuan': { title: '审批申请会员', ...manager, params: clerk },
  'html/vip/vip_fenpei_detail': ofClerk,
  'html/vip/vip_fenpei_detail_vuq': ofClerk,
  'html/vip/vip_sq': [
    { name: 'pool', title: '公共池会员', taps: ['[aria-label="更多"]'] },
    { name: 'applied', title: '公共池会员', taps: ['申请记录'] },
  ],
  'html/vip/vip_sq_vuq': { title: '会员申请' },
  'html/vip/vip_transfer': { title: '会员归属店铺转移记录' },
  'html/vip_modify/vip_modify_list': { title: '会员资料变更申请', params: { rightBtnText: '+添加申请' } },
  'html/vip_modify/vip_approval': { title: '会员资料变更申请审批', user: 'office' },
  'html/vip_modify/add_vip_modify': { title: '添加申请' },
  'html/vip_modify/vip_modify_user': { title: '指定审批人' },
  'html/vip_modify/vip_modify_detail': [
    { name: 'waiting', title: '申请详情', ...manager, params: request('0') },
    { name: 'agreed', title: '申请详情', ...manager, params: request('1') },
  ],
  'html/vip_modify/vip_approval_detail': { title: '申请详情', user: 'office', params: request('0') },
};
