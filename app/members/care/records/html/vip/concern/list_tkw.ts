import { basePage, Brel, changePage, VekApi, VekApiUI } from 'core';
import { rowsOf, text } from 'kit';
import type { Care } from '../../../../../shared/care';
import type { page } from './list';

const { vip_info = {} } = device.page.params;
const base = basePage<typeof page>();

/** This edition also writes to members, through its platform. Each way answers nothing when she didn't get it. */
const ways: Record<string, () => Promise<Care | undefined>> = {
  phone: () => base.reach(),

  async sms() {
    if (!text(vip_info, 'vip_mobile')) return void VekApiUI.showToast('当前会员暂无手机号码信息，不能发送短信');
    const template = await Brel.chooseSmsTemplate();
    if (!template) return undefined;
    const { success, data } = await Brel.sms!.sendSms(text(vip_info, 'card_id'), template.content);
    const isSent = success && rowsOf(data).some(({ messageId }) => messageId);
    return isSent ? { wh_type: '1', wh_content: template.content } : undefined;
  },

  async wechatmsg() {
    const open_id = text(vip_info, 'vip_openid');
    if (!open_id) return void VekApiUI.showToast('当前会员不是微信会员，不能发送微信模板消息');
    const template = await Brel.chooseWxMsgTemplate();
    if (!template) return undefined;
    const { template_id, data } = template;
    const sent = await Brel.wx!.sendTemplateMessage({ ...template, template_id, data, open_id });
    return sent.length ? { wh_type: '2', wh_content: VekApi.getJson(VekApi.getJson(data).keyword1).value } : undefined;
  },
};

changePage<typeof page>({
  async reach() {
    const eventName = 'onVipConcerOpChoose';
    const way = await VekApiUI.ask<string>({ url: 'html/popover/vip_concern', name: 'VipBatchOpChoose', eventName });
    return way === undefined ? undefined : ways[way]?.();
  },
});
