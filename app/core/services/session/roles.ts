import { answer } from '../../runtime/callbacks';
import { rowsOf } from '../../runtime/reading';
import { userInfo } from '../../runtime/start';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';
import { storedUser } from './storedUser';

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
