import { api } from '../runtime/api';
import { answer } from '../runtime/callbacks';
import { appConfig } from '../runtime/config';
import { fire } from '../runtime/events';
import { invoke } from '../runtime/forms';
import { getVal } from '../runtime/records';
import type { Complete } from '../runtime/transport';
import type { LoginUser, RequestResult, ServerRecord } from '../runtime/types';
import { isArray, isFunction } from '../runtime/values';
import { showToast } from '../ui/toast';
import { getUserDevice, updateUserDevice } from './accounts';
import { keepPassword } from './keptPasswords';

/**
 * Logs in and stores the session. It is stored only when the user is still employed and, where accounts are bound to
 * phones, when this one may be used; whatever was stored before stays otherwise.
 */
export async function login(
  ucode: string,
  pwd: string,
  callback?: Complete<RequestResult<LoginUser>>,
): Promise<RequestResult<LoginUser>> {
  const result = await invoke('login', { usercode: escape(ucode || ''), password: escape(pwd || '') });
  const user: LoginUser = result.data;
  if (user?.SESSIONKEY) {
    const refusal = await findRefusal(user);
    if (refusal) {
      Object.assign(result, { success: false, msg: refusal, data: undefined });
    } else {
      user._usercode = ucode;
      api.getLoginUser(user);
      await keepPassword(ucode, pwd);
      fire('userInfo', [user]);
      setTimeout(loginLog, 1000);
    }
  }
  answer(callback, result);
  return result;
}

/** Asks the server in the new session, which until then only this page's requests carry. */
async function findRefusal(user: LoginUser): Promise<string> {
  const before = api._loginUser_;
  api._loginUser_ = user;
  const refusal = await refusalOf(user);
  api._loginUser_ = refusal ? before : undefined;
  return refusal;
}

async function refusalOf(user: LoginUser): Promise<string> {
  const userId = getVal(user, 'USERID', '1');
  const own = await getUserInfo(userId, null, () => {});
  if (!own) return '获取用户信息失败';
  if (String(getVal(own, 'user_leave', '1')) === '1') return '当前用户已离职不允许登录';
  user.USER_SEX = getVal(own, 'USER_SEX', '1');
  if (String(appConfig().checkUserDevice) !== '1') return '';

  const { success, msg, data } = await getUserDevice(userId);
  if (!success) return msg;
  const bound = getVal(data, 'deviceId', '1');
  const isHere = bound === globalThis.device?.facts.deviceId;
  if (bound && !isHere && String(getVal(data, 'isBind', '1')) === '1') return '账号已绑定其他设备，不允许在当前设备登录';
  if (!isHere) void updateUserDevice();
  return '';
}

/** Tells the server's login log who logged in, where and on which phone. */
export async function loginLog(callback?: Complete): Promise<RequestResult> {
  const { DEPARTID: depot_id, USERID: user_id } = api.getLoginUser();
  const facts = globalThis.device?.facts;
  const position = await globalThis.device?.location.position();
  const place = position?.ok ? await device.location.address(position) : undefined;
  const { province = '', city = '', district: area = '' } = place?.ok ? place : {};
  return invoke('com.kelo.web.service.mobilePhone.test.MobileUsersInsertService', {
    depot_id, user_id, province, city, area,
    app_type: '0',
    systemversion: facts?.systemVersion,
    device_id: facts?.deviceId,
    device_model: facts?.model,
    systemtype: facts?.system,
    operator: '',
    connectiontype: facts?.connection(),
  }, callback);
}

type Found = ((user: ServerRecord) => unknown) | null;
type Failed = (found: false, result: RequestResult) => unknown;

/** Reads a user's own record, by default the logged-in user's. Null when it can't be read; without `fail` a toast says why. */
export async function getUserInfo(user_id?: string | Found, callback?: Found | Failed, fail?: Failed): Promise<ServerRecord | null> {
  if (isFunction(user_id)) return getUserInfo(undefined, user_id, callback as Failed);
  const id = user_id || api.getLoginUser().USERID;
  const result = await invoke('keloBrelService.service.user.QueryDepotClerksubService', { user_id: id });
  if (!result.success) {
    if (fail) answer(fail, false, result);
    else void showToast(result.msg || '查询用户详细信息失败');
    return null;
  }
  const user = isArray(result.data) ? result.data[0] : result.data;
  answer(callback, user);
  return user ?? null;
}
