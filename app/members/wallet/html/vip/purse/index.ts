import { definePage, VekApi, VekApiUI } from 'core';
import { record } from 'kit';
import { toppedUp as eventName } from '../../../../_balance';
import { finishTopUps, onKeyBackCall } from '../../../_topUp';

const { vip_id, department_id, viptype_id } = device.page.params;

function openTopUp(window: string, title: string, content: string): void {
  // The top-up schemes belong to a store, and so does the money.
  if (['', '0'].includes(String(VekApi.getLoginUser().DEPARTID ?? '')))
    return void VekApiUI.showToast('充值计入店铺，请先选择店铺');
  VekApiUI.openWindow('base', window, { title, content, department_id, vip_id, viptype_id, eventName });
}

/** A member's wallet with its balance, and the two ways to add money to it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.qbye();
    VekApiUI.onWindowShow(page.finishTopUps);
  },

  finishTopUps: () => void finishTopUps(eventName),

  qbye() {
    const service = 'MiraBrelService.vip_purse.QueryVipPurseService';
    const balance = record({ service, query: { vip_id }, loaded: page.finishTopUps });
    VekApiUI.addEventCallback(eventName, balance.reload);
  },

  onRightBtnClick: () =>
    VekApiUI.openWindow('base', 'waill_detail', { title: '余额明细', content: 'html/vip/purse/waill_detail', vip_id }),
  onSchemeCharge: () => openTopUp('topup_plan', '充值方案', 'html/vip/purse/topup_plan'),
  onFreeCharge: () => openTopUp('free_charge', '自由充值', 'html/vip/purse/free_charge'),
  onKeyBackCall,
});
