/*
 * Gives the pages to open, with parameters taken from the data that is passed in. The contest
 * details open three times, for the contests at positions 0, 1 and 2, so their order matters.
 */
import type { Openings } from '../../../tools/tour';

export const openings: Openings = {
  'html/activity/list': { title: '活动列表' },
  'html/activity/info': { title: '活动详情', params: ({ activities: [activity] }) => ({ activity_id: activity!.id }) },
  'html/activity/pk_list': { title: 'PK活动' },
  'html/activity/pk_info': [
    { title: 'PK活动详情', params: ({ contests }) => ({ comp_act_id: contests[0]!.id }) },
    { name: 'joined', title: 'PK活动详情', params: ({ contests }) => ({ comp_act_id: contests[1]!.id }) },
    { name: 'stores', title: 'PK活动详情', params: ({ contests }) => ({ comp_act_id: contests[2]!.id }), taps: ['最早单'] },
  ],
};
