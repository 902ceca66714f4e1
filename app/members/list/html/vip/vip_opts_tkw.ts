import { definePage, VekApiUI, type ServerRecord } from 'core';
import { recordCare, type Care } from '../../../shared/care';
import { sendSmsByPlatform, sendWxByPlatform } from '../../../shared/platform';

const isForAll = (member: ServerRecord) => String(member.isallvip) === '1';

/** The contact, with the ids of the members who got the message. */
type Written = { care: Care; vip_id: string } | undefined;

const ways: Record<string, (member: ServerRecord) => Promise<Written>> = {
  async sms({ card_id, ...member }) {
    const care = await sendSmsByPlatform((template) => ({ ...member, ...template, vip_card_ids: card_id }));
    return care && { care, vip_id: member.vip_id };
  },

  async wechatmsg(member) {
    const { vip_openid = '', vip_id } = member;
    if (!vip_openid && !isForAll(member)) return void VekApiUI.showToast('该会员不是微信会员，不能发送微信模板消息');
    const sent = await sendWxByPlatform(vip_openid, member);
    if (!sent) return undefined;
    // `vip_openid` and `vip_id` have the members in the same order.
    const openIds: string[] = vip_openid.split(',');
    const reached = vip_id.split(',').filter((_: string, at: number) => sent.reached.includes(openIds[at]!));
    return { care: sent.care, vip_id: reached.join() };
  },
};

async function write(name: string, member: ServerRecord, done?: () => unknown): Promise<void> {
  const written = await ways[name]!(member);
  // A message to a whole list leaves no record with each of its members.
  if (!written || isForAll(member)) return;
  if (await recordCare({ ...member, vip_id: written.vip_id }, written.care)) done?.();
}

definePage({
  /** Messages can be sent only where several members are chosen. */
  doCustomBeforeGetVipOpBtns: (name: string) => !['sms', 'wechat', 'wechatmsg'].includes(name),

  doCustomVipOpClick(name: string, member: ServerRecord, done?: () => unknown): boolean {
    if (!Object.hasOwn(ways, name)) return true;
    void write(name, member, done);
    return false;
  },
});
