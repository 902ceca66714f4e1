import { $, createCodeBox, definePage, VekApi, VekApiUI, type CodeBox } from 'core';
import { onSubmit } from '../../_fields';
import { answer, close, openPopUp } from '../../_opener';

const { mobile, mobile_number = mobile, title, loginUser, doSendCode, send } = device.page.params;
const number = String(mobile || mobile_number || '');
let codeBox: CodeBox;

/** Makes sure that somebody holds the phone of this number: he types the code that was sent there. */
export const page = definePage({
  ready() {
    if (!number) return close();
    if (loginUser) VekApi._loginUser_ = loginUser;
    openPopUp();
    $('.vek-comfirm-title').text(title || '短信验证');
    $('.hint').text(`将向手机号码${number}发送验证码信息`);
    codeBox = createCodeBox($('.form-row'), { send: page.sendCode });
    onSubmit(page.confirm);
    if (String(send) === '1') void codeBox.ask();
  },

  close,

  /** The server makes the code, and the opener sends it in its own way. It tells when that is done. */
  async sendCode(): Promise<boolean> {
    VekApiUI.loader.show();
    if (!(await VekApi.smscode.get(number))) return false;
    if (!doSendCode) return true;
    const sent = VekApiUI.oneEvent(`On${doSendCode}Done`);
    VekApiUI.sendEvent(doSendCode);
    await sent;
    return true;
  },

  async confirm() {
    const code = codeBox.read();
    if (!code) return;
    VekApiUI.loader.show();
    if (await VekApi.smscode.check(number, code)) answer(true);
  },
});
