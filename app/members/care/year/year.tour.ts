/*
 * Tells the tour how to open the care pages, with parameters drawn from its records and taps that
 * lead to further states.
 */
import type { Openings, Records } from '../../../../tools/tour';

/** A member of the signed-in clerk who waits for a step. */
function waiting(db: Records) {
  // One open step suffices here, even if the member has more. Its `id` is handed on as `wh_id`.
  const { memberId, id, taskId } = db.yearCareRecords.find(({ clerkId, done }) => clerkId === '3001' && !done)!;
  const { mobile } = db.members.find((member) => member.id === memberId)!;
  return { vip_id: memberId, vip_phone: mobile, wh_id: id, task_id: taskId };
}

export const openings: Openings = {
  'html/365Service/index': { title: '365服务', params: waiting },
  'html/365Service/sms': { title: '会员关怀', params: waiting },
  'html/msg/365vip_content': [
    { name: 'waiting', title: '365服务会员' },
    { name: 'filter', title: '365服务会员', taps: ['筛选'] },
  ],
  'html/msg/365vip_content_vuq': [
    { name: 'waiting', title: '365服务会员' },
    { name: 'done', title: '365服务会员', taps: ['已关怀'] },
  ],
};
