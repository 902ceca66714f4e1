/*
 * Offers three ways to contact a member, and each handler calls `page.finish` only when its
 * contact went through. `finish` saves the record by `setWhRecord`, and only a saved record
 * answers the opener and closes the window. The `wh_type` tells the ways apart: '1' for a text
 * message, '2' for WeChat, '3' for a call.
 */
import { $, definePage, VekApiUI } from 'core';
import { list, save, worded } from 'kit';
import type { Care } from '../../../../shared/care';
import { sendByWeChat, sendSmsByPhone } from '../../../../shared/sending';

const { wh_id, task_id, vip_phone } = device.page.params;

/**
 * Each text has its own card, so the search starts from the tapped button. A text of spaces alone
 * becomes '', at which both send handlers stop.
 */
const textBeside = (button: HTMLElement) => String($(button).closest('.card').find('textarea').val()).trim();

/** Does a step of the 365 care: the clerk sends a prepared text, which she can change, or calls the member. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      at: '.texts',
      row: 'text',
      service: worded('keloBrelService.service.vip.SolicitudeMaintenanceQueryService', '获取短信模板列表失败'),
      query: { task_id },
      // The triggered event fits the height once for the loaded texts, before anyone types.
      loaded: ({ list: box }) =>
        $(box)
          .find('textarea')
          .on('input', ({ currentTarget }) => void $(currentTarget).autoHeight())
          .trigger('input'),
    });
  },

  async onSendSms(_record: unknown, button: HTMLElement) {
    const text = textBeside(button);
    if (!text) return;
    if (!vip_phone) return void VekApiUI.showToast('获取手机号码失败');
    const isSure = await VekApiUI.confirmPop({ msg: '将要使用当前手机发送短信，是否确认发送？', sureText: '发送' });
    if (isSure && (await sendSmsByPhone([String(vip_phone)], text))) await page.finish({ wh_type: '1', wh_content: text });
  },

  async onSendWx(_record: unknown, button: HTMLElement) {
    const text = textBeside(button);
    if (text && (await sendByWeChat(text))) await page.finish({ wh_type: '2', wh_content: text });
  },

  async doCall() {
    const length = await VekApiUI.openPhone(String(vip_phone ?? ''));
    // Only undefined ends here. A length of 0 goes on and is recorded as 0 seconds.
    if (length === undefined) return;
    // The length comes in milliseconds: 61500 gives 62 seconds.
    const call_time = Math.round(length / 1000);
    await page.finish({ wh_type: '3', wh_content: `已电话怀，通话时长${call_time}秒`, call_time });
  },

  async finish(care: Care) {
    // This comes before saving, because the message has gone out whether or not its record can be
    // saved.
    if (care.wh_type !== '3') void VekApiUI.showToast('发送成功');
    if (!(await page.setWhRecord(care))) return;
    VekApiUI.answer(true);
    setTimeout(() => device.windows.close(), 500);
  },

  /**
   * Saves the record of a contact. After a failure only this is tried again, so that nobody calls or writes to the member twice.
   */
  async setWhRecord(care: Care): Promise<boolean> {
    const saved = await save({
      service: 'keloBrelService.service.vip.VipMaintenanceUpdateService',
      params: { wh_id, ...care },
      repeatable: true,
      retry: ({ msg }) => ({ msg: `${msg || '更新维护记录失败'}，是否重新保存？`, sureText: '重试' }),
    });
    return saved !== undefined;
  },
});
