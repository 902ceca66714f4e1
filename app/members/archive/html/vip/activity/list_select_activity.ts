/*
 * Lists the activities that a member likes. A row and the window's right button both lead to
 * `edit`, which opens the same pop-up and reloads the list only if something was changed.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, number, rowsOf, text, worded } from 'kit';
import { fondnessOf } from '../../../_activities';
import { vip_id } from '../../../_member';

let activities: ReturnType<typeof list>;

/** The activities that a member likes. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    activities = list({
      service: worded('Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_SelActivityList', '获取数据失败，点击重新获取'),
      query: { vip_id },
      // The server also answers activities that the member has only joined.
      rows: (result) => rowsOf(result).filter((activity) => number(activity, 'SEL') === 1),
      fields: (activity) => ({ fond: fondnessOf(text(activity, 'FOND_ORDER')) }),
      empty: '暂无活动数据',
    });
  },

  // Without `info` the pop-up adds an activity; with it, that one is edited.
  async edit(info?: ServerRecord) {
    const isChanged = await VekApiUI.ask({
      url: 'html/vip/activity/add_select_activity',
      name: 'editVipActivity',
      eventName: 'onEditVipActivity',
      params: { vip_id, info },
    });
    if (isChanged) activities.reload();
  },

  // The written return type is needed, because `page` can't infer its type from itself.
  onRightBtnClick: (): Promise<void> => page.edit(),
});
