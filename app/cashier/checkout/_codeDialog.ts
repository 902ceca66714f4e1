import { $, definePage, VekApiUI } from 'core';
import { createCodeBox, oneAtATime, PopUp, request } from 'kit';
import markup from './_codeDialog.html';

interface CodeDialog {
  title: string;
  hint: string;
  /** Has the code sent. False after a failure, which is shown. */
  send(): Promise<boolean>;
  /**
   * Checks the code, and answers what the dialog's opener is to get. Undefined after a refusal, which is shown: the dialog stays
   * open for another try.
   */
  check(code: string): Promise<unknown>;
}

definePage({ close: PopUp.close });

/** False after a failure, which is shown. */
export async function succeeds(service: string, params: object, failure: string): Promise<boolean> {
  VekApiUI.loader.show();
  const { success, msg } = await request(service, params);
  if (!success) void VekApiUI.showToast(msg || failure);
  return success;
}

export const sendCouponCode = (coupon_code: string): Promise<boolean> =>
  succeeds('miraBillsVipService.vip.archives.AddCouponVerifySmsService', { v1: { coupon_code } }, '发送短信验证码失败');

/** Makes the page a dialog that asks for the code of an SMS. */
export function showCodeDialog({ title, hint, send, check }: CodeDialog): void {
  $(document.body).append(markup);
  PopUp.open();
  $('.sheet-title').text(title);
  $('.hint').text(hint);
  const box = createCodeBox($('.form-row'), { send });
  const confirm = oneAtATime(async () => {
    const code = box.read();
    if (!code) return;
    $('.btn.primary').prop('disabled', true);
    const answer = await check(code);
    $('.btn.primary').prop('disabled', false);
    if (answer !== undefined) PopUp.answer(answer);
  });
  $('form').on('submit', () => (void confirm(), false));
}
