import { Brel, definePage, VekApi, VekApiUI, type ServerRecord } from 'core';
import { rowsOf } from 'kit';
import { recordCare, type Care } from '../../../shared/care';

const isForAll = (member: ServerRecord) => String(member.isallvip) === '1';

/** This edition writes to members through its platform. Each way answers what was sent, or nothing when nobody got it. */
const ways: Record<string, (member: ServerRecord) => Promise<Care | undefined>> = {
  async sms({ card_id, ...member }) {
    const template = await Brel.chooseSmsTemplate();
    if (!template) return undefined;
    const { success, data } = await Brel.sms!.sendSms({ ...member, ...template, vip_card_ids: card_id }, template.content);
    const isSent = success && rowsOf(data).some(({ messageId }) => messageId);
    return isSent ? { wh_type: '1', wh_content: template.content } : undefined;
  },

  async wechatmsg(member) {
    if (!member.vip_openid && !isForAll(member)) return void VekApiUI.showToast('该会员不是微信会员，不能发送微信模板消息');
    const template = await Brel.chooseWxMsgTemplate();
    if (!template) return undefined;
    const { template_id, data } = template;
    const open_id = member.vip_openid ?? '';
    const sent = await Brel.wx!.sendTemplateMessage({ ...member, ...template, template_id, data, open_id });
    return sent.length ? { wh_type: '2', wh_content: VekApi.getJson(VekApi.getJson(data).keyword1).value } : undefined;
  },
};

async function write(name: string, member: ServerRecord, done?: () => unknown): Promise<void> {
  const care = await ways[name]!(member);
  // Who writes to a whole list leaves no record with each of its members.
  if (care && !isForAll(member) && (await recordCare(member, care))) done?.();
}

definePage({
  /** Messages go out only from where several members are chosen. */
  doCustomBeforeGetVipOpBtns: (name: string) => !['sms', 'wechat', 'wechatmsg'].includes(name),

  doCustomVipOpClick(name: string, member: ServerRecord, done?: () => unknown): boolean {
    if (!Object.hasOwn(ways, name)) return true;
    void write(name, member, done);
    return false;
  },
});
