/*
 * Lists pages by address with their titles and, for two of them, a `vip_id` picked from the
 * database records.
 */
import type { Openings } from '../../../tools/tour';

export const openings: Openings = {
  'html/coupon/present': {
    title: '目前积分',
    params: ({ pointsChanges }) => ({ vip_id: pointsChanges[0].memberId }),
  },
  'html/score/vip_index': { title: '积分领取' },
  'html/score/vip_receive': {
    title: '积分领取',
    // Throws if no member has more than 500 points.
    params: (db) => ({ vip_id: db.members.find(({ points }) => points > 500)!.id }),
  },
};
