/*
 * Shows one care record and saves a remark on it. The record comes with the page's parameters;
 * ready draws it, and confirming sends its wh_id with the remark and the signed-in user.
 */
import { $, Dates, definePage, VekApi, VekApiUI } from 'core';
import { because, draw, save, text } from 'kit';
import { callLength, wayIcon, wayName } from '../../../../_ways';

const { record = {} } = device.page.params;

/** Adds a remark to a care record. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.bindInput('textarea');
    const [way, time] = [text(record, 'wh_type'), Dates.getDate(text(record, 'wh_time'))];
    draw('.record', 'record', record, () => ({
      way: wayName(way),
      icon: wayIcon(way),
      time: time ? Dates.format(time, 'yyyy-MM-dd HH:mm:ss') : '',
      length: callLength(text(record, 'call_time')),
    }));
  },

  fit: () => void $('#remark').autoHeight(),

  async onFooterConfirmBtn() {
    const wh_remark = String($('#remark').val()).trim();
    // The text is trimmed before this check, so a remark of two spaces counts as empty and isn't
    // sent.
    if (!wh_remark) {
      // Waits for the message, so that clearing and focusing the field come after it.
      await VekApiUI.showToast('请填写备注');
      // The clerk may have begun to write while the message was shown.
      if (!String($('#remark').val()).trim()) $('#remark').val('').trigger('focus');
      return;
    }
    await save({
      service: 'MiraBrelService.Vip.SaveVipCareRemarkService',
      params: { wh_id: text(record, 'wh_id'), wh_remark, user_id: VekApi.getLoginUser().USERID },
      failed: because('添加备注失败'),
      close: true,
    });
  },

  onFooterCancelBtn: () => device.windows.close(),
});
