/*
 * Gives the parameters with which each live page is opened by itself, without the way through the
 * list. The list comes three times: as it opens, with the ended broadcasts, and for another user.
 */
import type { Openings } from '../../../tools/tour';

export const openings: Openings = {
  'html/live/list': [
    { title: '直播' },
    { name: 'over', title: '直播', taps: ['已直播'] },
    { name: 'presenter', title: '直播', user: 'manager' },
  ],
  'html/live/publish': { params: ({ lives }) => ({ live_info: { LIVE_ID: lives[0]!.id, TITLE: lives[0]!.title } }) },
  'html/live/publish_mask': { params: ({ lives }) => ({ live_info: { TITLE: lives[0]!.title } }) },
  'html/live/play': { params: ({ lives }) => ({ live_info: { LIVE_ID: lives[0]!.id, TITLE: lives[0]!.title } }) },
  'html/live/play_mask': { params: ({ lives }) => ({ live_info: { TITLE: lives[0]!.title } }) },
  'html/live/publish_list': { title: '直播', params: { publish_type: '1' } },
};
