/*
 * Maps page addresses to the ways of opening them: a title, the page parameters and, for some, a
 * function to run, things to tap, a user or an edition. Parameters that depend on stored records
 * are functions of the database, so the lookup happens when they are called, while the coupon
 * pages use one fixed member id.
 */
import type { Openings, Records } from '../../../tools/tour';

/** A member of the clerk's store who is in the 365 care. */
const regular = (db: Records) => ({ vip_id: db.yearCareRecords.find(({ storeId }) => storeId === '101')!.memberId });
/** This member holds a coupon of every type. */
const collector = { vip_id: '70001' };
const title = '会员详情';
/**
 * Without a tab bar on the page the optional call does nothing.
 */
const toEnd = () => document.querySelector('.tabs')?.scrollIntoView();

/**
 * A lookup that matches no record throws at the non-null assertion. The opening called new also
 * passes editable '0', which hides the option tiles.
 */
export const openings: Openings = {
  'html/vip/index': [
    { name: 'regular', title, params: regular },
    { name: 'care', title, params: regular, run: toEnd, taps: ['维护纪录', '365维护'] },
    { name: 'new', title, params: (db) => ({ vip_id: db.members.find(({ f }) => !f)!.id, editable: '0' }) },
  ],
  'html/vip/index_vuq': [
    { name: 'regular', title, params: regular },
    { name: 'wardrobe', title, params: regular, run: toEnd },
    { name: 'care', title, params: regular, run: toEnd, taps: ['维护纪录'] },
  ],
  'html/vip/index_tkw': { title, params: regular, user: 'manager' },
  'html/vip/index_ruvo': { title, params: regular },
  'html/vip/index_nolva': { title, params: regular },
  'html/vip/index_dral': [
    { name: 'regular', title, params: regular },
    { name: 'tags', title, params: regular, run: toEnd, taps: ['[index="2"]'] },
  ],
  'html/vip/manage': { title, params: regular },
  'html/vip/vip_coupons': [
    { name: 'to use', title: '优惠券列表', params: collector },
    { name: 'expired', title: '优惠券列表', params: collector, taps: ['已过期'] },
  ],
  'html/vip/coupon/list': { title: '会员优惠券', params: collector, edition: 'tkw' },
  'html/vip/order/list': { title: '消费记录', params: regular, edition: 'tkw' },
  'html/vip/level/list': { title: '会员等级', params: regular, edition: 'tkw' },
};
