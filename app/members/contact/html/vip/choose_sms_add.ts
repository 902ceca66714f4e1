import { $, createRows, definePage, VekApi, VekApiUI } from 'core';
import { oneAtATime } from 'kit';
import { service, templateTypes } from '../../_contacts';

let types: Awaited<ReturnType<typeof templateTypes>> = [];

/** Keeps a text of the clerk's own for calls and messages. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    types = await templateTypes();
    $('.types').append(createRows('<div class="vek-op" tap="chooseType">${name}</div>', types));
  },

  chooseType: ({ name }: { name: string }) => void $('#title').val(name),

  onFootCommitBtn: oneAtATime(async () => {
    const [msg_title, msg_content] = ['#title', '#content'].map((field) => String($(field).val()).trim());
    if (!msg_title || !msg_content) {
      $(msg_title ? '#content' : '#title').trigger('focus');
      return void VekApiUI.showToast(msg_title ? '内容不能为空！' : '消息类型不能为空！');
    }
    const { USERID: user_id } = VekApi.getLoginUser();
    const msg_type = types.find(({ name }) => name === msg_title)?.id ?? '';
    VekApiUI.loader.show();
    const { success, msg } = await VekApi.invoke(`${service}.SaveVipMaintainTemplateService`, {
      user_id,
      msg_title,
      msg_content,
      msg_type,
      state: 1,
      type: 2,
    });
    if (!success) return void VekApiUI.showToast(msg || '保存失败');
    void VekApiUI.showToast('保存成功');
    VekApiUI.answer(null);
    device.windows.close();
  }),
});
