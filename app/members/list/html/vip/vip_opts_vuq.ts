/*
 * Fits the registered operations to one edition: three go, one for store managers comes, and all
 * get a new order.
 */
import { Brel } from 'core';

Brel.VipOpts.remove('insert', 'plan', 'vip_coupon');
Brel.VipOpts.register({ vip_exclerk: ['修改专属导购', 'icon-ed22', 'bgc1', 'depot_manager'] });
// A code that isn't registered still takes up its place: without `add_wh_record`, `scoreCoupon`
// has index 5 after `full_service` with 3.
Brel.VipOpts.sort([
  'call',
  'sms',
  'wechat',
  'full_service',
  'add_wh_record',
  'scoreCoupon',
  'vip_infos',
  'mark',
  'concern',
  'vip_exclerk',
]);
