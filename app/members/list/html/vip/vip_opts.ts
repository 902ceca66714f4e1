import { Brel } from 'core';

Brel.VipOpts.register({
  call: ['打电话', 'icon-phone'],
  sms: ['发短信', 'icon-sms'],
  wechat: ['发微信', 'icon-wechat'],
  // The grid's attribute `concern` chooses the text.
  concern: [[{ text: '关注', attr: { concern: '-1' } }, { text: '取消关注', attr: { concern: '0' } }], 'icon-heart'],
  scoreCoupon: ['积分换券', 'icon-points', 'depot'],
  full_service: ['365服务', 'icon-ec23', 'depot'],
  plan: ['返单计划', 'icon-ec24', 'depot'],
  insert: ['感动计划', 'icon-gift', 'depot'],
  mark: ['打标签', 'icon-tag', 'depot'],
  vip_infos: ['专属档案', 'icon-ea43', 'depot'],
  vip_coupon: ['发优惠券', 'icon-coupon', 'depot'],
});
