/*
 * Opens the points page for the member of the first points change.
 */
import type { Openings } from '../../tools/tour';

export const openings: Openings = {
  'html/coupon/present': {
    title: '目前积分',
    params: ({ pointsChanges }) => ({ vip_id: pointsChanges[0].memberId }),
  },
};
