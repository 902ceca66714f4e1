import { Lang, VekApiUI } from 'core';

/**
 * For `unsure` of `save`: without an answer the member may have got her coupons, so the clerk checks them before she tries
 * again. `what` says what may have happened.
 */
export const checkCoupons = (vip_id: string, what: string) => ({
  question: { msg: `没有收到答复，${what}。请先核对会员的${Lang.get('YOU_HUI_QUAN')}，以免重复。`, sureText: '去核对' },
  open: () =>
    VekApiUI.openWindow('base', 'vip_coupons', {
      title: `${Lang.get('YOU_HUI_QUAN')}列表`,
      content: 'html/vip/vip_coupons',
      vip_id,
    }),
});
