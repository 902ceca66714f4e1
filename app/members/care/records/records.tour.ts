/*
 * Picks the members and parameters with which a tour opens the care pages, from the records
 * instead of by fixed ids. Pages that show past care get a member with many records, and the task
 * tab gets one who still waits in a task.
 */
import type { Openings, Records } from '../../../../tools/tour';

/** A member of the signed-in clerk with many records, some of them today's. */
function cared(db: Records) {
  // Leaves out records without a time.
  const own = db.careRecords.filter(({ clerkId, doneAt }) => clerkId === '3001' && doneAt);
  const counts = new Map<string, number>();
  for (const { memberId } of own) counts.set(memberId, (counts.get(memberId) ?? 0) + 1);
  // Sorts by falling count and takes the first id. On a tie the member met first wins, since the
  // sort is stable; without records this throws.
  const [id] = [...counts].sort((a, b) => b[1] - a[1])[0]!;
  const { mobile, cardNo, openId } = db.members.find((member) => member.id === id)!;
  return { vip_id: id, vip_info: { vip_id: id, vip_mobile: mobile, card_id: cardNo, vip_openid: openId } };
}

const withTask = (db: Records) => {
  // One task in a state other than '2' is enough, even if she is done in others.
  const waiting = new Set(db.taskMembers.filter(({ state }) => state !== '2').map(({ memberId }) => memberId));
  const { id, mobile } = db.members.find((member) => member.clerkId === '3001' && waiting.has(member.id))!;
  return { vip_id: id, vip_info: { vip_id: id, vip_mobile: mobile } };
};

const footer = { footer_file: 'html/templates/foot_confirm_btn', footerSureBtnText: '提交' };

export const openings: Openings = {
  'html/vip/vip_wh_history': { title: '会员维护记录', params: cared },
  'html/vip/concern/add': { title: '添加关怀记录', params: (db) => ({ ...cared(db), ...footer }) },
  'html/vip/concern/edit_remark': {
    title: '添加备注',
    params: (db) => {
      // Takes the first call that has a time, so the page has both a time and a length to show.
      const { doneAt, callSeconds } = db.careRecords.find(({ way, doneAt: at }) => way === '3' && at)!;
      const record = { wh_id: '1', clerk_name: '林静怡', wh_type: '3', wh_time: doneAt, call_time: callSeconds };
      return { record, footer_file: footer.footer_file };
    },
  },
  'html/vip/concern/list': [
    { name: 'tasks', title: '会员关怀', params: withTask },
    { name: 'footprints', title: '会员关怀', params: cared, taps: ['关怀足迹'] },
    { name: 'records', title: '会员关怀', params: cared, taps: ['关怀记录'] },
  ],
};
