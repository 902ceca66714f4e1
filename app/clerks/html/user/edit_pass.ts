import { $, Brel, checkLogin, definePage, onLoginListener, VekApi, VekApiUI } from 'core';
import { form, oneAtATime, request, save } from 'kit';
import { me, rememberPassword } from '../../_person';

const { mustChange, eventName, showRelogBtn } = device.page.params;

/** Whether the password is changed. A second request then has to start its period of validity. */
let isChanged = false;

const typed = (box: string) => String($(box).val());

function answer(outcome: 1 | -1): void {
  if (typeof eventName === 'string') VekApiUI.sendEvent(eventName, outcome);
}

function showHint(box: HTMLElement, hint: string): void {
  $(box).closest('.form-row').toggleClass('failed', Boolean(hint)).find('.pass-hint').text(hint).toggleClass('dn', !hint);
}

function refuse(fault: string, box: string): false {
  void VekApiUI.showToast(fault, 1000);
  VekApiUI.focusInput($(box));
  return false;
}

async function savePassword(): Promise<boolean> {
  const user_id = me().USERID;
  const password = typed('#new-pass-re');
  const isSaved = await save({
    service: 'SavePassword',
    // oxlint-disable-next-line typescript/no-deprecated -- the server reads passwords in the old percent form
    params: { user_id, password: escape(typed('#old-pass')), newpassword: escape(password) },
    failed: '修改密码失败',
    // The password may be changed already, and a second try would then report that the old password is wrong.
    unsure: () => VekApiUI.alert('没有收到答复，密码可能已经修改，请先用新密码登录试试'),
  });
  if (!isSaved) return false;
  await rememberPassword(user_id, password);
  form.lock();
  return true;
}

/** Changes the user's password. She opens the page herself, or the password check at the login opens it. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    VekApiUI.bindInput('input');
    onLoginListener();
    VekApiUI.sendEvent('closeLoginWin', {}, device.page.window, device.page.frame);
    $('.relogbtn').toggleClass('dn', String(showRelogBtn) !== '1');
    await Promise.all(['1098', '1088'].map((code) => Brel.password.getPassSetParameter(code)));
  },

  /** Shows a hint while the user types. The final check is the server's. */
  async onInputNewPass(password: string, box: HTMLInputElement) {
    const { msg } = await Brel.password.checkInputPass(password);
    if (box.value === password) showHint(box, msg);
  },

  onInputKeyUp(keyCode: number) {
    if (keyCode === 13) $('input').trigger('blur');
  },

  validate(): boolean {
    const [old, fresh, repeated] = ['#old-pass', '#new-pass', '#new-pass-re'].map(typed);
    if (!old) return refuse('请先输入原密码', '#old-pass');
    if (!fresh) return refuse('请输入新密码', '#new-pass');
    if (fresh === old) return refuse('新密码不能与原密码相同', '#new-pass');
    if (!repeated) return refuse('请再次输入新密码', '#new-pass-re');
    if (repeated === fresh) return true;
    for (const box of $('#new-pass, #new-pass-re').val('')) showHint(box, '');
    return refuse('两次密码不一致，请重新输入', '#new-pass');
  },

  editPassword: oneAtATime(async (): Promise<void> => {
    isChanged ||= page.validate() && (await savePassword());
    if (!isChanged) return;
    VekApiUI.loader.show();
    const { success, msg } = await request(() => VekApi.updatePassEffectiveDate());
    $('.changed')
      .text(`密码已修改，但更新密码生效日期失败${msg && `：${msg}`}`)
      .toggleClass('dn', success);
    if (!success) return void $('.primary').text('重试');
    answer(1);
    await VekApiUI.showToast('修改密码成功', 1000);
    VekApiUI.sendEvent('closeToIndexWin');
  }),

  onKeyBackCall(): boolean {
    if (String(mustChange) === '1' && !isChanged) {
      void VekApiUI.showToast('请修改密码');
      return false;
    }
    answer(isChanged ? 1 : -1);
    return true;
  },

  onRelogClick: () => checkLogin(true),
  onUserlog: () => void setTimeout(() => device.windows.close(), 1000),
});
