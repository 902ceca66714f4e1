/*
 * Notes how much a member likes an activity, or changes or cancels that. Whether `info` brings an
 * activity decides between adding and editing, and the form then holds the values that saving and
 * cancelling send.
 */
import { $, definePage, VekApiUI } from 'core';
import { form, PopUp, text } from 'kit';
import { activityChooser, fondness, fondnessOf, saveActivity } from '../../../_activities';
import { vip_id } from '../../../_member';

const { info } = device.page.params;
const q71 = 'Vek.Q71.API.dll/Vek.Q71.API';
const isKnown = text(info, 'ACTIVITY_ID') !== '';

/** An activity that a member likes, and how much. */
export const page = definePage({
  ready() {
    PopUp.open();
    // A new entry starts with fondness 1, so choosing an activity is enough to save.
    const fond = isKnown ? text(info, 'FOND_ORDER') : '1';
    form.fill('fond_order', fond, fondnessOf(fond));
    if (!isKnown) return;
    $('.vek-comfirm-title').text('编辑选择活动');
    $('.btn.danger').removeClass('dn');
    form.fill('activity_id', text(info, 'ACTIVITY_ID'), text(info, 'ACTIVITY_NAME'));
    // Without `tap` the row no longer opens the chooser. Otherwise a change or cancellation could
    // go to another activity than the one opened.
    form.rowOf('activity_id').removeAttr('tap');
  },

  chooseActivity: activityChooser('0'),
  chooseFondness: () => form.choose('fond_order', '喜好', fondness, ['code', 'name']),

  async doSave() {
    const { activity_id, fond_order } = form.values();
    const missing = !activity_id ? '请先选择活动' : !fond_order ? '请先选择喜好' : '';
    if (missing) return void VekApiUI.showToast(missing);
    const params = { vip_id, activity_id, fond_order };
    await saveActivity({ service: `${q71}/Q71_Input_VipSelActivity`, params, done: '保存成功', repeatable: true });
  },

  cancelActivity: () =>
    saveActivity({
      service: `${q71}/Q71_Delete_VipSelActivity`,
      params: { vip_id, activity_id: form.value('activity_id') },
      confirm: { msg: '确定取消活动？', sureText: '取消活动', cancelText: '保留' },
      done: '取消成功',
      failed: '取消失败',
    }),

  close: PopUp.close,
});
