/*
 * Takes tags and a remark about one fitting and saves them. The fitting comes with the page's
 * parameters, and `ready` fills the form with what was noted before. After a successful save,
 * `saveFeedBack` is called in the `content` frame.
 */
import { Dates, definePage, Vek, VekApiUI } from 'core';
import { draw, form, money, number, PopUp, save, text } from 'kit';

const tags = ['价格偏高', '尺码偏大', '尺码偏小', '廓形不好', '颜色不搭', '风格不好'];
const fitting = Vek.getJson(device.page.params.fit_info);

/** What a customer has said about something that she tried on. */
export const page = definePage({
  ready() {
    PopUp.open();
    draw('.goods', 'goods', fitting, () => ({ price: money(number(fitting, 'CLOTHING_JPRICE')) }));
    draw(
      '.vek-ops',
      'tag',
      tags.map((tag) => ({ tag })),
    );
    // The tags are the keys of `TAGS`, and the form takes them as one text, such as 尺码偏大,颜色不搭.
    form.fill('tags', Object.keys(fitting.TAGS ?? {}).join());
    form.fill('remark', text(fitting, 'FEED_BACK'));
  },

  closePopover: PopUp.close,

  async onSaveFeedBack() {
    const [fit_back_tag, fit_feedback] = [form.value('tags'), form.field('remark').val()];
    // Either of the two is enough to save.
    if (!fit_back_tag && !fit_feedback) return void VekApiUI.showToast('请选择试穿效果或填写备注', 2000);
    const fit_feedback_date = Dates.format(new Date(), 'yyyy-MM-dd HH:mm:ss');
    const saved = await save({
      service: 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Update_FitFeedback',
      params: { fit_id: text(fitting, 'FIT_ID'), fit_back_tag, fit_feedback, fit_feedback_date },
      done: '保存成功',
      failed: '修改试穿反馈信息失败',
      close: true,
      repeatable: true,
    });
    if (saved) void VekApiUI.callFunction(device.page.window, 'content', 'saveFeedBack', { ...fitting, FEED_BACK: fit_feedback });
  },
});
