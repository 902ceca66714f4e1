import { definePage, VekApiUI, type ServerRecord } from 'core';
import { recordCare, type Care } from '../../../shared/care';
import { sendSmsByPlatform, sendWxByPlatform } from '../../../shared/platform';

const isForAll = (member: ServerRecord) => String(member.isallvip) === '1';

const ways: Record<string, (member: ServerRecord) => Promise<Care | undefined>> = {
  sms: ({ card_id, ...member }) => sendSmsByPlatform((template) => ({ ...member, ...template, vip_card_ids: card_id })),

  async wechatmsg(member) {
    if (member.vip_openid || isForAll(member)) return sendWxByPlatform(member.vip_openid ?? '', member);
    return void VekApiUI.showToast('该会员不是微信会员，不能发送微信模板消息');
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
