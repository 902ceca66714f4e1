import { $, tellFailure, VekApi, VekApiUI, type LoginUser } from 'core';

/**
 * Makes a page send its requests with the server's guest account, because nobody is logged in. If there is no such
 * account, the window closes.
 */
export async function useServiceAccount(purpose: '注册' | '重置密码操作', known?: LoginUser): Promise<boolean> {
  if (!known) VekApiUI.loader.show();
  const account = known ?? (await VekApi.getRootUser());
  if (!account) {
    await VekApiUI.alert(`获取系统配置的${purpose}账号信息失败或禁用了网络!`);
    device.windows.close();
    return false;
  }
  VekApi._loginUser_ = account;
  VekApi.fire('userInfo', [account]);
  return true;
}

/** Makes the server send a code by SMS. Each purpose has its own method, with its own message. */
export async function sendSmsCode(method: 'BCHZ' | 'BE1Z', mobile: string): Promise<boolean> {
  VekApiUI.loader.show();
  const { status, msg, unanswered } = await VekApi.invokeOld(method, { mobile });
  const isSent = Number(status) > 0;
  if (!isSent) void tellFailure({ msg: msg && `短信发送失败：${msg}`, unanswered }, '短信发送失败! ');
  return isSent;
}

/** Chooses an option; one of these options is always chosen. */
export function onTypeOpClick(_: unknown, option: HTMLElement): void {
  $(option).addClass('checked').siblings().removeClass('checked');
}
