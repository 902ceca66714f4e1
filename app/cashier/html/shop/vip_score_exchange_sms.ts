import { $, definePage, recordOf, VekApiUI } from 'core';
import { type CodeBox, createCodeBox, figure, oneAtATime, PopUp, request, save, text } from 'kit';
import { pointsTerm } from '../../settlement/_cashOut';

const { depot_id, bill_id, vip_id, vip_mobile, exsums, exscore } = device.page.params;
let codeBox: CodeBox;

/** A member agrees to spending her points: she tells the clerk the code that was sent to her phone. */
export const page = definePage({
  ready() {
    PopUp.open(page.cancel);
    $('.hint').text(`使用${figure(exscore)}${pointsTerm()}抵现${figure(exsums)}元`);
    $('.mobile').text(vip_mobile);
    codeBox = createCodeBox($('.code'), { send: page.sendSmsCode, pause: 60 });
    $('form').on('submit', (event) => {
      event.preventDefault();
      void page.doValidateSms();
    });
    return codeBox.ask();
  },

  cancel: () => PopUp.answer(false),

  async sendSmsCode(): Promise<boolean> {
    const params = { depot_id, bill_id, vip_id, exscore, exsums };
    const sent = await save({ service: 'BA8F', params, failed: `${pointsTerm()}兑现发送验证短信失败`, repeatable: true });
    if (sent) $('.mobile').text(text(recordOf(sent.data), 'V_VIP_MOBILE'));
    return Boolean(sent);
  },

  doValidateSms: oneAtATime(async () => {
    const mobile_chkcode = codeBox.read();
    if (!mobile_chkcode) return void VekApiUI.showToast('请输入验证码！', 1000);
    VekApiUI.loader.show();
    const v1 = { mobile_number: vip_mobile, mobile_chkcode };
    const { success, msg, unanswered } = await request('miraBillsSmsService.sms.ValidateSmsChkCode', { v1 });
    if (success) return PopUp.answer(true);
    // Without an answer nobody knows whether the code is right, so it stays in its field.
    if (unanswered) return void VekApiUI.showToast(msg || '没有收到答复，请重试');
    void VekApiUI.showToast(msg || '验证码错误，请重新输入！', 1000);
    $('#code').val('').trigger('focus');
  }),
});
