import { answer } from '../../runtime/callbacks';
import { registry } from '../../runtime/page';
import { userInfo } from '../../runtime/start';
import type { LoginUser, RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';
import * as login from './login';
import { getFileServerURL, getWXShopUrl } from '../settings/parameters';
import { storedUser } from './storedUser';

type Callback = () => unknown;

/**
 * Whether a user is logged in. If not, the login window opens, or `call` runs in its place. `relog` lets another user
 * log in; `forece` demands a new login because the server has ended the session.
 */
export function checkLogin(relog?: boolean | Callback, call?: Callback | boolean | null, forece?: boolean): boolean {
  if (typeof relog === 'function') return checkLogin(false, relog, call === true);
  const hasSession = Boolean(storedUser().SESSIONKEY);
  if (hasSession && !relog && !forece) return true;
  const isSwitch = hasSession && !forece;
  onLoginListener();
  if (typeof call === 'function') call();
  else
    VekApiUI.openWindow('base', 'login', { title: isSwitch ? '切换账号' : '登录', content: 'html/login/index', relog: isSwitch });
  return false;
}

let isListening = false;

/** From now on the page notices a login in any window, and its `onUserlog` is called. */
export function onLoginListener(): void {
  if (isListening) return;
  isListening = true;
  VekApiUI.addEventCallback('onLogin', (user) => {
    VekApi.fire('userInfo', [VekApi.getLoginUser()]);
    void getWXShopUrl('', true);
    void getFileServerURL(true);
    VekApi.callFunction(registry.onUserlog, user);
  });
}

/** Whether the user belongs to a store, not to a branch or head office. */
export const isStoreUser = (): boolean => String(VekApi.getLoginUser().USERTYPE) === '2';

/**
 * The id of the current user as a seller, which is the user's own id. Without a user a toast is shown, and then `fail`
 * is called.
 */
export function getClerkID(call?: (id: string, user: LoginUser) => unknown, fail?: Callback): string | undefined {
  const id = userInfo?.USERID;
  if (VekApi.isNullOrEmpty(id)) void VekApiUI.showToast('获取导购编号失败', fail);
  else answer(call, id, userInfo);
  return id;
}

/** The record of the current user. */
export const getUserInfo = (
  call?: (user: ServerRecord) => unknown,
  fail?: (found: false, result: RequestResult) => unknown,
): Promise<ServerRecord | null> => login.getUserInfo('', call, fail);
