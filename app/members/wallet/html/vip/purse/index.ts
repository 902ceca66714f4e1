import { definePage, VekApiUI } from 'core';
import { record } from 'kit';
import { toppedUp as eventName } from '../../../../_balance';

const { vip_id, department_id, viptype_id } = device.page.params;

const openTopUp = (window: string, title: string, content: string) =>
  VekApiUI.openWindow('base', window, { title, content, department_id, vip_id, viptype_id, eventName });

/** What a member keeps with the shop, and the two ways to add to it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.qbye();
  },

  qbye() {
    const balance = record({ service: 'MiraBrelService.vip_purse.QueryVipPurseService', query: { vip_id } });
    VekApiUI.addEventCallback(eventName, balance.reload);
  },

  onRightBtnClick: () =>
    VekApiUI.openWindow('base', 'waill_detail', { title: '余额明细', content: 'html/vip/purse/waill_detail', vip_id }),
  onSchemeCharge: () => openTopUp('topup_plan', '充值方案', 'html/vip/purse/topup_plan'),
  onFreeCharge: () => openTopUp('free_charge', '自由充值', 'html/vip/purse/free_charge'),
});
