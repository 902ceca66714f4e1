import { Lang, VekApiUI } from 'core';

/** Without an answer the member may have got her coupons, so the clerk checks that before she tries again. */
export async function offerToLook(vip_id: string, what: string): Promise<void> {
  const msg = `没有收到答复，${what}。请先核对会员的${Lang.get('YOU_HUI_QUAN')}，以免重复。`;
  if (await VekApiUI.confirmPop({ msg, sureText: '去核对' }))
    VekApiUI.openWindow('base', 'vip_coupons', {
      title: `${Lang.get('YOU_HUI_QUAN')}列表`,
      content: 'html/vip/vip_coupons',
      vip_id,
    });
}
