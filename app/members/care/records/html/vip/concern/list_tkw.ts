/*
 * Replaces how the care list reaches a member: a popover answers with a key of ways, and the
 * function under it calls her or sends a message. Its Care goes back to the list, which saves
 * nothing on undefined.
 */
import { basePage, changePage, VekApiUI } from 'core';
import { text } from 'kit';
import { phoneOf } from '../../../../../_facts';
import type { Care } from '../../../../../shared/care';
import { sendSmsByPlatform, sendWxByPlatform } from '../../../../../shared/platform';
import type { page } from './list';

const { vip_info = {} } = device.page.params;
const base = basePage<typeof page>();

/** In this edition a clerk can also write to members. */
const ways: Record<string, () => Promise<Care | undefined>> = {
  // Goes to the reach that was there before; page.reach would open the popover again.
  phone: () => base.reach(),

  async sms() {
    if (phoneOf(vip_info)) return sendSmsByPlatform(() => text(vip_info, 'card_id'));
    return void VekApiUI.showToast('当前会员暂无手机号码信息，不能发送短信');
  },

  async wechatmsg() {
    const open_id = text(vip_info, 'vip_openid');
    if (open_id) return (await sendWxByPlatform(open_id))?.care;
    return void VekApiUI.showToast('当前会员不是微信会员，不能发送微信模板消息');
  },
};

changePage<typeof page>({
  async reach() {
    const eventName = 'onVipConcerOpChoose';
    const way = await VekApiUI.ask<string>({ url: 'html/popover/vip_concern', name: 'VipBatchOpChoose', eventName });
    // A closed popover and a key that ways doesn't have both give undefined.
    return way === undefined ? undefined : ways[way]?.();
  },
});
