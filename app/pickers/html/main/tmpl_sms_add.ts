/*
 * Reads a title and a text, saves them as a template and answers the opener only when saving
 * succeeded.
 */
import { $, definePage, VekApi, VekApiUI } from 'core';
import { because, save } from 'kit';
import { answerWindow } from '../../_opener';

/** Keeps a text for the clerk's messages. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },

  async onFootCommitBtn() {
    const [title, content] = ['#title', '#content'].map((field) => String($(field).val()).trim());
    // Blanks were trimmed, so they count as empty. If both fields are empty, the title is asked
    // for first.
    if (!title || !content) {
      void VekApiUI.showToast(title ? '内容不能为空！' : '消息类型不能为空！');
      return void $(title ? '#content' : '#title').trigger('focus');
    }
    // `type` '0' and the user's id match the query in `tmpl_sms.ts`.
    const params = {
      msg_title: title,
      msg_type: title,
      msg_content: content,
      create_user_id: VekApi.getLoginUser().USERID,
      state: '1',
      type: '0',
    };
    const service = 'MiraBrelService.Message.SaveMessageTemplateService';
    if (await save({ service, params, failed: because('添加模板失败') })) answerWindow(undefined);
  },
});
