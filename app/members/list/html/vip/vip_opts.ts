/*
 * Registers the operations offered for a member, keyed by their codes. An entry gives the text,
 * icon and background class, and a fourth item names the role that the user needs; without it the
 * operation isn't tied to a role.
 */
import { Brel } from 'core';

Brel.VipOpts.register({
  call: ['打电话', 'icon-phone', 'bgc1'],
  sms: ['发短信', 'icon-sms', 'bgc2'],
  wechat: ['发微信', 'icon-wechat', 'bgc3'],
  // The grid's attribute `concern` decides which of the two texts is shown.
  concern: [
    [
      { text: '关注', attr: { concern: '-1' } },
      { text: '取消关注', attr: { concern: '0' } },
    ],
    'icon-heart',
    'bgc5',
  ],
  scoreCoupon: ['积分换劵', 'icon-points', 'bgc3', 'depot'],
  full_service: ['365服务', 'icon-ec23', 'bgc7', 'depot'],
  plan: ['返单计划', 'icon-ec24', 'bgc2', 'depot'],
  insert: ['感动计划', 'icon-gift', 'bgc6', 'depot'],
  mark: ['打标签', 'icon-tag', 'bgc1', 'depot'],
  vip_infos: ['专属档案', 'icon-ea43', 'bgc7', 'depot'],
  vip_coupon: ['发优惠券', 'icon-coupon', 'bgc8', 'depot'],
});
