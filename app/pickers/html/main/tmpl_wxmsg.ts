import { $, Brel, Dates, definePage, VekApiUI, type ServerRecord } from 'core';
import { save } from 'kit';
import { listTemplates, type Template } from '../../_templates';
import { answerWindow } from '../../_opener';

const { vip_openid } = device.page.params;
let templates: ReturnType<typeof listTemplates> | undefined;
const failure = `
  <div class="nodata failed">获取微信会员提醒模板失败<button type="button" class="btn soft" tap="load">重试</button></div>`;
/** The approved template for messages that remind a member of something. */
let reminder: ServerRecord | undefined;

function createMessage({ title, content }: Template) {
  const color = '#173177';
  const now = Dates.format(new Date(), 'yyyy-MM-dd HH:mm:ss');
  const data = {
    first: { value: title, color },
    keyword1: { value: content, color },
    keyword2: { value: now, color },
    remark: { value: '', color: '' },
  };
  return { open_id: vip_openid, template_id: reminder!.template_id, data: JSON.stringify(data), url: '', miniprogram: '' };
}

/** Asks for the text of a WeChat message to a member, and sends it when the member is known. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void page.load();
  },

  async load() {
    const list = $('.list').addClass('loading').empty();
    [reminder] = (await Brel.wx?.getAllPrivateTemplate()) ?? [];
    if (reminder?.template_id && reminder.title === '会员提醒') templates = listTemplates({ type: '1' });
    else list.removeClass('loading').html(failure);
  },

  async onFootCommitBtn() {
    const chosen = templates?.chosen();
    if (!chosen) return void VekApiUI.showToast('请选择微信模板');
    const message = createMessage(chosen);
    if (!vip_openid) return answerWindow(message);
    // `sendTemplateMessage` itself tells how it went, so `save` says nothing.
    const service = () => Brel.wx!.sendTemplateMessage(message);
    if (await save({ service, params: message, failed: () => '', unsure: () => {} })) device.windows.close();
  },
});
