import { definePage, VekApiUI } from 'core';
import { PopUp, text } from 'kit';
import { callByCode, depot_id, ofBill } from '../../_sale';
import { showCodeDialog, succeeds } from '../../checkout/_codeDialog';

const { mobile, op_type = '' } = device.page.params;
const titles: Record<string, string> = { 0: '退货短信验证', 1: '生日优惠短信验证' };
const sms = 'miraBillsSmsService.sms';

/** The supervisor's mobile number. Empty if there is none, or if it can't be read; the clerk is then told. */
async function supervisorMobile(): Promise<string> {
  VekApiUI.loader.show();
  const { status, msg, data, unanswered } = await callByCode('BC1X', { depot_id });
  const number = Number(status) > 0 ? text(data, 'DEPOT_MOBILE') : '';
  if (!number) await VekApiUI.showToast((unanswered && msg) || '督导没有手机号，无法进行短信验证', 1000);
  return number;
}

/**
 * Asks for a code that was sent by SMS: to the supervisor who allows a return, or to a member who wants her birthday discount.
 */
definePage({
  async ready() {
    VekApiUI.initLayout();
    const mobile_number = String(mobile || (await supervisorMobile()));
    if (!mobile_number) return PopUp.close();
    const v1 = { ...ofBill(), mobile_number };
    showCodeDialog({
      title: titles[op_type] ?? '短信验证',
      hint: `验证码将发送到${mobile ? '' : '督导的'}手机${mobile_number}`,
      send: async () =>
        (await succeeds(`${sms}.CreateChkCode`, { v1 }, '生成短信验证码失败')) &&
        succeeds('BC4R', { ...v1, op_type }, '发送短信验证码失败'),
      check: async (mobile_chkcode) =>
        (await succeeds(`${sms}.ValidateSmsChkCode`, { v1: { ...v1, mobile_chkcode } }, '验证短信验证码失败')) || undefined,
    });
  },
});
