import { answer } from '../../runtime/callbacks';
import { registry } from '../../runtime/page';
import { userInfo } from '../../runtime/start';
import type { LoginUser, RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';
import * as login from './login';
import { getFileServerURL, getWXShopUrl } from '../settings/parameters';
import { rowsOf } from '../../runtime/reading';

type Callback = () => unknown;

/** The user who is logged in on this phone, even if the page itself works with the guest account. */
const storedUser = (): LoginUser => VekApi.getJson(VekApi.storage('userinfo'));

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

type OnRoles = (roles: ServerRecord[] | false) => unknown;

/**
 * A user's roles, by default those of the current user. These are kept until the next login, and also afterwards if the
 * new ones can't be read. The result tells a user without roles from a failure.
 */
export async function askRoles(user_id?: string | null): Promise<RequestResult<ServerRecord[]>> {
  const id = user_id || userInfo?.USERID;
  const isOwn = () => String(storedUser().USERID) === String(id);
  const kept = isOwn() && storedUser().ROLES;
  if (kept) return { success: true, msg: '', data: kept };
  const result = await VekApi.invoke('keloBrelService.service.menu.PeopleRoleQueryService', { user_id: id }, null, false);
  const success = result.success && !result.unanswered;
  const former = !success && isOwn() && storedUser()._formerRoles;
  if (former) return { success: true, msg: '', data: former };
  const data = success ? rowsOf(result.data) : [];
  if (data.length && isOwn()) VekApi.storage('userinfo', JSON.stringify({ ...storedUser(), ROLES: data }));
  return { ...result, success, msg: success ? '' : result.error || result.msg || '获取用户职位信息失败', data };
}

/** Like `askRoles`, but returns only the roles; false when there are none. */
export async function getUserRoles(
  user_id?: string | OnRoles | null,
  call?: OnRoles | boolean | null,
  showloader?: boolean,
): Promise<ServerRecord[] | false> {
  if (typeof user_id === 'function') return getUserRoles('', user_id, call as boolean);
  if (showloader !== false) VekApiUI.loader.show();
  const { success, msg, data } = await askRoles(user_id);
  // The overlay disappears by itself only after requests of the page's register, and this one isn't among them.
  if (showloader !== false) VekApiUI.loader.hide(0);
  if (!success && showloader !== false) void VekApiUI.showToast(msg);
  const roles = data.length > 0 && data;
  answer(call, roles);
  return roles;
}

/** Whether the user belongs to a store, not to a branch or head office. */
export const isStoreUser = (): boolean => String(VekApi.getLoginUser().USERTYPE) === '2';

type OnManager = (isManager: boolean, roles?: ServerRecord[], manager?: ServerRecord, clerk?: ServerRecord) => unknown;

/**
 * The user's role as a store manager or clerk, if she has it. Each row names the company's role for managers and for
 * clerks beside the user's own.
 */
export const roleAs = (roles: ServerRecord[], kind: 'store_manager' | 'store_clerk'): ServerRecord | undefined =>
  roles
    .filter((role) => {
      const id = VekApi.getVal(role, 'role_id', '1');
      return id && String(id) === String(VekApi.getVal(role, kind, '1'));
    })
    .at(-1);

/**
 * Whether a user, by default the current one, manages a store. The answer is also false when the roles can't be read,
 * so pages should use `byRole` and `mayManage`.
 */
export async function checkStoreManager(user_id?: string | OnManager | null, call?: OnManager): Promise<boolean> {
  if (typeof user_id === 'function') return checkStoreManager('', user_id);
  const roles = await getUserRoles(user_id, null, false);
  if (!roles) {
    answer(call, false);
    return false;
  }
  const [manager, clerk] = [roleAs(roles, 'store_manager'), roleAs(roles, 'store_clerk')];
  if (userInfo && (!user_id || String(user_id) === String(userInfo.USERID))) {
    if (manager) userInfo.storeManager = true;
    if (clerk) userInfo.storeClerk = true;
  }
  answer(call, Boolean(manager), roles, manager, clerk);
  return Boolean(manager);
}

/**
 * Sends a request that differs between store managers and all others. If the user's roles can't be read, the result is
 * that failure, and the next call reads the roles again.
 */
export async function byRole(ask: (isManager: boolean) => Promise<RequestResult>): Promise<RequestResult> {
  const roles = await askRoles();
  return roles.success ? ask(roleAs(roles.data, 'store_manager') !== undefined) : roles;
}

/** Whether the page has shown the toast. Once is enough, as otherwise it would appear with every row that the user unfolds. */
let isTold = false;

/**
 * Whether a user, by default the current one, may do what only store managers do. Undefined when the roles can't be
 * read; a toast then explains why some buttons are missing.
 */
export async function mayManage(user_id?: string): Promise<boolean | undefined> {
  const { success, data } = await askRoles(user_id);
  if (success) return roleAs(data, 'store_manager') !== undefined;
  if (!isTold) void VekApiUI.showToast('没有读到您的职位，部分操作暂时不显示');
  isTold = true;
  return undefined;
}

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
