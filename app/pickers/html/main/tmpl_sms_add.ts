import { $, definePage, VekApi, VekApiUI } from 'core';
import { oneAtATime } from 'kit';
import { answerWindow } from '../../_opener';

/** Keeps a text for the clerk's messages. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },

  onFootCommitBtn: oneAtATime(async () => {
    const [title, content] = ['#title', '#content'].map((field) => String($(field).val()).trim());
    if (!title || !content) {
      void VekApiUI.showToast(title ? '内容不能为空！' : '消息类型不能为空！');
      return void $(title ? '#content' : '#title').trigger('focus');
    }
    VekApiUI.loader.show();
    const { success } = await VekApi.invoke('MiraBrelService.Message.SaveMessageTemplateService', {
      msg_title: title,
      msg_type: title,
      msg_content: content,
      create_user_id: VekApi.getLoginUser().USERID,
      state: '1',
      type: '0',
    });
    if (success) answerWindow(undefined);
    else void VekApiUI.showToast('添加模板失败');
  }),
});
