/*
 * Gives the tour two openings of the chat page, a plain one and one with `.more` tapped, both with
 * parameters that `conversation` reads from the records.
 */
import type { Openings, Records } from '../../../../tools/tour';

function conversation(db: Records) {
  const { memberId } = db.chatMessages.find(({ clerkId, kind }) => clerkId === '3001' && kind === '1')!;
  const { name } = db.members.find(({ id }) => id === memberId)!;
  return { from_id: '3001', to_id: memberId, vip_info: { vip_id: memberId, vip_name: name } };
}

export const openings: Openings = {
  'html/vip/customService/chatrom': [
    { name: 'talk', title: '苏晚晴', params: conversation },
    { name: 'photo', title: '苏晚晴', params: conversation, taps: ['.more'] },
  ],
};
