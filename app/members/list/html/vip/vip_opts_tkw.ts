import { Brel, memberButtons, memberContacts, VekApi, VekApiUI } from 'core';

// This edition writes to members through its platform, and only from where several are chosen.
delete memberButtons.sms;
delete memberButtons.wechat;

Object.assign(memberContacts, {
  async sms({ card_id, ...member }) {
    const template = await Brel.chooseSmsTemplate();
    if (!template) return undefined;
    const { success } = await Brel.sms!.sendSms({ ...member, ...template, vip_card_ids: card_id }, template.content);
    return success ? { wh_type: '1', wh_content: template.content } : undefined;
  },

  async wechatmsg({ vip_openid, ...member }) {
    if (!vip_openid && String(member.isallvip) !== '1') {
      void VekApiUI.showToast('该会员不是微信会员，不能发送微信模板消息');
      return undefined;
    }
    const template = await Brel.chooseWxMsgTemplate();
    if (!template) return undefined;
    const { template_id, data } = template;
    const sent = await Brel.wx!.sendTemplateMessage({ ...member, ...template, template_id, data, open_id: vip_openid });
    return sent.length ? { wh_type: '2', wh_content: VekApi.getJson(VekApi.getJson(data).keyword1).value } : undefined;
  },
} satisfies typeof memberContacts);
