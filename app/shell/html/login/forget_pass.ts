import { $, Brel, definePage, VekApi, VekApiUI } from 'core';
import { createCodeBox, type CodeBox, keepOpen } from 'kit';
import { sendSmsCode, useServiceAccount } from './_account';

let codeBox: CodeBox;

/** The mobile number and the code that the server has accepted. They prove that the user may reset the password. */
let proof = { mobile_number: '', mobile_chkcode: '' };

function complain(field: string, message: string, clear = true): void {
  void VekApiUI.showToast(message, 1000);
  if (clear) $(field).val('');
  $(field).trigger('focus');
}

/** The typed mobile number; empty if it is invalid, which the user is told. */
function doValidateMobile(): string {
  const mobile = String($('#mobile').val()).trim();
  if (Brel.isValidMobile(mobile)) return mobile;
  complain('#mobile', mobile ? '无效的手机号码' : '手机号码不能为空');
  return '';
}

function showPanel(panel: '#codePanel' | '#passwordPanel'): void {
  $('#codePanel, #passwordPanel').addClass('dn').filter(panel).removeClass('dn');
}

async function showHint(input: HTMLInputElement): Promise<void> {
  const { value } = input;
  const { msg } = await Brel.password.checkInputPass(value);
  if (input.value !== value) return;
  const row = $(input).closest('.form-row').toggleClass('failed', !!msg);
  row.find('.form-hint').remove();
  if (msg) $('<div class="form-hint">').text(msg).appendTo(row);
}

export const page = definePage({
  async ready() {
    VekApiUI.initLayout({ bindInput: false });
    codeBox = createCodeBox($('#codeRow'), { send: page.getSmsValideCode, pause: 60 });
    VekApiUI.bindInput('.form-value');
    if (!(await useServiceAccount('重置密码操作'))) return;
    for (const code of ['1098', '1088']) void Brel.password.getPassSetParameter(code);
  },

  async getSmsValideCode(): Promise<boolean> {
    const mobile = doValidateMobile();
    if (!mobile) return false;
    VekApiUI.loader.show();
    const { success: isKnown } = await VekApi.user.checkMobile(mobile);
    if (!isKnown) complain('#mobile', '该手机号码不存在或禁用了网络!', false);
    return isKnown && !!(await VekApi.smscode.get(mobile)) && sendSmsCode('BCHZ', mobile);
  },

  async doNext() {
    const mobile_number = doValidateMobile();
    if (!mobile_number) return;
    const mobile_chkcode = codeBox.read();
    if (!mobile_chkcode) return VekApiUI.showToast('请输入短信验证码', 1000);
    VekApiUI.loader.show();
    if (!(await VekApi.smscode.check(mobile_number, mobile_chkcode))) return;
    proof = { mobile_number, mobile_chkcode };
    showPanel('#passwordPanel');
  },

  doPrev: () => showPanel('#codePanel'),

  /** The back key leads from the password to the code, and from the code out of the window. */
  onKeyBackCall() {
    const isNext = $('#codePanel').hasClass('dn');
    if (isNext) page.doPrev();
    return !isNext;
  },

  onInputNewPass(_: string, input: HTMLInputElement) {
    void showHint(input);
  },

  onInputNewPassRe(_: string, input: HTMLInputElement) {
    void showHint(input);
  },

  async setPassword() {
    const [password, again] = ['#password', '#again'].map((field) => String($(field).val()));
    if (!password) return complain('#password', '请输入新密码');
    if (!again) return complain('#again', '请再次输入新密码');
    if (password !== again) {
      $('#again').val('');
      return complain('#password', '两次密码不一致，请重新输入');
    }
    VekApiUI.loader.show();
    const strength = await VekApi.checkPassStrength(password);
    // If the company has no rules for passwords, every password is accepted.
    const isAccepted = Number(strength?.status) === 1 || strength?.msg?.startsWith('未找到业务配置文件');
    if (!isAccepted) return VekApiUI.showToast(strength?.msg || '重置密码失败');
    await page.reset(password);
  },

  async reset(password: string) {
    let reason = '';
    const user_id = await VekApi.user.getUserIdByMobile(proof.mobile_number, (_, found) => (reason = found.msg));
    if (!user_id) return VekApiUI.showToast(reason || '重置密码失败');
    const { success, data, msg, unanswered } = await keepOpen(() =>
      VekApi.invoke('ResetPassword', { user_id, password, ...proof }),
    );
    // The code can be used only once. A second try would be refused, and the user would believe that the first one had
    // failed too.
    if (unanswered === true) {
      await VekApiUI.alert('没有收到答复，密码可能已经修改，请先用新密码登录试试');
      return device.windows.close();
    }
    if (!success || !(Number(data?.status) > 0)) return VekApiUI.showToast(msg || '重置密码失败');
    void VekApi.updatePassEffectiveDate(user_id);
    await VekApiUI.showToast('重置密码成功', 1000);
    device.windows.close();
  },
});
