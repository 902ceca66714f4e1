/*
 * Notes an activity that a member has taken part in. The three choosers write into the form, and
 * `doSave` reads them back from there, sending them through `saveActivity` once none is missing.
 */
import { definePage, VekApiUI } from 'core';
import { form, PopUp } from 'kit';
import { activityChooser, joinTypes, saveActivity } from '../../../_activities';
import { vip_id } from '../../../_member';

const q71 = 'Vek.Q71.API.dll/Vek.Q71.API';
const demands = { activity_id: '请先选择活动', join_type: '请先选择参与类型', join_date: '请先选择参与时间' };

/** An activity that a member has taken part in. */
export const page = definePage({
  ready: () => PopUp.open(),

  chooseActivity: activityChooser('1'),
  chooseType: () => form.choose('join_type', '参与类型', joinTypes, ['code', 'name']),
  chooseDay: () => form.chooseDate('join_date'),

  async doSave() {
    // The order of `demands` decides the toast: if type and day are both missing, only the type is
    // asked for.
    const missing = Object.entries(demands).find(([name]) => !form.value(name));
    if (missing) return void VekApiUI.showToast(missing[1]);
    const { activity_id, join_type, join_date } = form.values();
    await saveActivity({
      service: `${q71}/Q71_Input_VipJoinActivity`,
      params: { vip_id, activity_id, join_type, join_date },
      done: '保存成功',
    });
  },

  close: PopUp.close,
});
