import { $, definePage, VekApi, VekApiUI } from 'core';
import { createCodeBox, type CodeBox } from 'kit';
import { onSubmit } from '../../_fields';
import { answer, close, openPopUp } from '../../_opener';

const { mobile, mobile_number, title, loginUser, doSendCode, send } = device.page.params;
const number = String(mobile || mobile_number || '');
let codeBox: CodeBox;

/** False after a refusal, which is shown. */
async function askServer(service: string, fields: object, failure: string): Promise<boolean> {
  VekApiUI.loader.show();
  const { success, msg } = await VekApi.invokeV3Java(`miraBillsSmsService.sms.${service}`, {
    v1: { mobile_number: number, ...fields },
  });
  if (!success) void VekApiUI.showToast(msg || failure);
  return success;
}

/** Has the server make a code. The opener or an edition's add-on sends it in its own way, and tells when that is done. */
async function sendCode(): Promise<boolean> {
  if (!(await askServer('CreateChkCode', {}, '生成短信验证码失败')) || !doSendCode) return false;
  await new Promise((sent) => {
    const ownStep = (page as Record<string, unknown>)[doSendCode];
    if (typeof ownStep === 'function') return void ownStep(sent);
    void VekApiUI.oneEvent(`On${doSendCode}Done`, sent);
    VekApiUI.sendEvent(doSendCode);
  });
  return true;
}

/** Checks that somebody holds the phone with this number: the code that was sent there has to be typed in. */
export const page = definePage({
  ready() {
    if (!number) return close();
    if (loginUser) VekApi._loginUser_ = loginUser;
    openPopUp();
    $('.sheet-title').text(title || '短信验证');
    $('.hint').text(`将向手机号码${number}发送验证码信息`);
    codeBox = createCodeBox($('.form-row'), { send: sendCode });
    onSubmit(page.confirm);
    if (String(send) === '1') void codeBox.ask();
  },

  close,

  async confirm() {
    const code = codeBox.read();
    if (code && (await askServer('ValidateSmsChkCode', { mobile_chkcode: code }, '验证短信验证码失败'))) answer(true);
  },
});
