import { $, definePage, VekApi, VekApiUI } from 'core';
import { because, PopUp, save } from 'kit';

const { sale_circle_id: photoshow_id, eventName } = device.page.params;
const input = () => $('textarea');

/** Writes a comment on a store's daily report. The opener passes the report's id and the event that reports the new comment. */
export const page = definePage({
  ready() {
    PopUp.open();
    VekApiUI.focusInput(input());
  },

  close: PopUp.leave,
  shut: PopUp.close,

  async doComment() {
    const comment_content = String(input().val()).trim();
    if (!comment_content) {
      input().trigger('blur');
      await VekApiUI.showToast('请输入内容', 1500);
      return void input().val('').trigger('focus');
    }
    const { USERID: user_id, DEPARTID: department_id } = VekApi.getLoginUser();
    const result = await save({
      service: 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_AddComment',
      params: { user_id, department_id, photoshow_id, comment_content, type: '0' },
      done: '评论成功',
      failed: because('评论失败'),
    });
    if (!result) return;
    if (eventName) VekApiUI.sendEvent(String(eventName), result);
    PopUp.close();
  },
});
