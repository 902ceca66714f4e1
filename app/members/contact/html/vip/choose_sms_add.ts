/*
 * Offers the template types as chips, and a tap copies a type's name into the title field.
 * Committing from the footer saves title and text under the signed-in clerk and then closes the
 * page.
 */
import { $, createRows, definePage, VekApi, VekApiUI } from 'core';
import { save } from 'kit';
import { service, templateTypes } from '../../_contacts';

/** Here a clerk writes a text of her own for calls and messages. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    const types = await templateTypes();
    $('.types').append(createRows('<div class="vek-op" tap="chooseType">${name}</div>', types));
  },

  chooseType: ({ name }: { name: string }) => void $('#title').val(name),

  async onFootCommitBtn() {
    const [msg_title, msg_content] = ['#title', '#content'].map((field) => String($(field).val()).trim());
    // The title is checked first, so when both fields are empty the clerk is sent to the type.
    if (!msg_title || !msg_content) {
      $(msg_title ? '#content' : '#title').trigger('focus');
      return void VekApiUI.showToast(msg_title ? '内容不能为空！' : '消息类型不能为空！');
    }
    const params = { user_id: VekApi.getLoginUser().USERID, msg_title, msg_content, msg_type: '', state: 1, type: 2 };
    await save({ service: `${service}.SaveVipMaintainTemplateService`, params, done: '保存成功', close: true });
  },
});
