import { VekApi, VekApiUI, type LoginUser } from 'core';

export const offline = '网络连接不上，请检查网络后重试';

/**
 * Nobody is signed in on these pages, so they ask the server under an account that it keeps for the purpose. When there
 * is none and the person gives up, the window closes.
 */
export async function useServiceAccount(purpose: string, known?: LoginUser): Promise<LoginUser | undefined> {
  if (!known) VekApiUI.loader.show();
  let msg = `获取系统配置的${purpose}账号信息失败`;
  const account = known ?? (await VekApi.getRootUser((_, result) => {
    if (result?.unanswered) msg = offline;
  }));
  if (account) {
    VekApi._loginUser_ = account;
    VekApi.fire('userInfo', [account]);
    return account;
  }
  if (await VekApiUI.confirm({ msg, sureText: '重试', cancelText: '返回' })) return useServiceAccount(purpose);
  device.windows.close();
  return undefined;
}
