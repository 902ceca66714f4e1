import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { text, worded } from 'kit';

export const openOrders = (): void =>
  void VekApiUI.openWindow('base', 'clerk_conversion_history', {
    title: '兑换记录',
    content: 'html/clerk/clerk_conversion_history',
  });

/** The request for the prize that the page shows. */
export const ofPrize = () => ({
  service: worded('MiraBrelService.redeem.QueryGoodsDetailSevice', '获取商品明细数据失败'),
  query: { reward_style_id: device.page.params.style_id, clerk_id: VekApi.getLoginUser().USERID },
});

/** The state of an order, in words and with its colour. */
export const stateOf = (order: ServerRecord): ServerRecord =>
  text(order, 'state') === '1' ? { state: '已发货', look: 'success' } : { state: '待发货', look: 'waiting' };
