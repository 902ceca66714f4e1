import { type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { selection } from '../../shared/selection';
import { listed } from '../_listed';

const join = (members: ServerRecord[], field: string) => members.map((member) => text(member, field)).join();

/** The members who have this field. The message reaches only them, and only they get a care record. */
function receivers(members: ServerRecord[], field: 'card_id' | 'vip_openid'): ServerRecord {
  const reached = members.filter((member) => text(member, field));
  const named = { [field]: join(reached, field), vip_id: join(reached, 'vip_id') };
  if (!selection.isWholeList()) return named;
  // For a whole list, the messaging service finds the members by the list's query.
  const { pageindex: _page, pagesize: _size, ...query } = listed._d_quer_filter;
  return { ...query, ...named, isAllVip: '1' };
}

/** The chosen members in the form that each action takes; undefined when the action can't be done, which is shown. */
const handOffs: Record<string, (ticked: ServerRecord[]) => ServerRecord | undefined> = {
  sms(ticked) {
    const chosen = receivers(ticked, 'card_id');
    return chosen.vip_id || chosen.isAllVip ? chosen : void VekApiUI.showToast('请先选择会员');
  },

  wechatmsg: (ticked) => receivers(ticked, 'vip_openid'),

  /**
   * Changes only members whose rows are loaded, even when all are chosen. The button counts the whole list, so the user is told.
   */
  exclerk(ticked) {
    if (selection.isWholeList() && ticked.length < listed.total)
      void VekApiUI.showToast(`只修改已显示的 ${ticked.length} 位会员`);
    return { vip_id: join(ticked, 'vip_id') };
  },
};

/** Asks what to do with the chosen members. */
export async function chooseBatch(): Promise<{ action: string; members: ServerRecord } | undefined> {
  const ticked = selection.getTicked().filter((member) => text(member, 'vip_id'));
  if (!ticked.length) return void VekApiUI.showToast('请先选择会员');
  const action = await VekApiUI.ask({
    url: 'html/popover/vip_index_batch',
    name: 'VipBatchOpChoose',
    eventName: 'onVipBatchOpChoose',
  });
  const members = handOffs[action]?.(ticked);
  return members && { action, members };
}
