import { $, VekApi, VekApiUI, type LoginUser } from 'core';

/**
 * Nobody is signed in on these pages, so they ask the server under an account that it keeps for the purpose. Without
 * one the window closes.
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

/** Has the server send the code that it made for this number. Each purpose has a method, and a message, of its own. */
export async function sendSmsCode(method: 'BCHZ' | 'BE1Z', mobile: string): Promise<boolean> {
  VekApiUI.loader.show();
  const { status, msg } = await VekApi.invokeOld(method, { mobile });
  const isSent = Number(status) > 0;
  if (!isSent) void VekApiUI.showToast(msg ? `短信发送失败：${msg}` : '短信发送失败! ');
  return isSent;
}

/** Of these options one is always chosen. */
export function onTypeOpClick(_: unknown, option: HTMLElement): void {
  $(option).addClass('checked').siblings().removeClass('checked');
}
