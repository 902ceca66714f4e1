/*
 * Lists the activities that a member has taken part in, page by page. The window's right button
 * opens a pop-up for adding one, and its answer decides whether the list is loaded again.
 */
import { definePage, VekApiUI } from 'core';
import { dayOf, list, text } from 'kit';
import { joinTypes } from '../../../_activities';
import { vip_id } from '../../../_member';

let activities: ReturnType<typeof list>;

/** The activities that a member has taken part in. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    activities = list({
      service: 'Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_JoinActivityList',
      // The service counts pages from 0 and the list from 1, so page 1 is asked for as 0.
      query: ({ page: wanted, size: pagesize }) => ({ vip_id, pageindex: wanted - 1, pagesize }),
      fields: (activity) => ({
        type: joinTypes.find(({ code }) => code === text(activity, 'JOIN_TYPE'))?.name,
        day: dayOf(text(activity, 'JOIN_DATE')),
      }),
    });
  },

  async onRightBtnClick() {
    const isAdded = await VekApiUI.ask({
      url: 'html/vip/activity/add_join_activity',
      name: 'JoinVipActivity',
      eventName: 'onJoinActivity',
      params: { vip_id },
    });
    if (isAdded) activities.reload();
  },
});
