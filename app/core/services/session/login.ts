import { api } from '../../runtime/api';
import { answer } from '../../runtime/callbacks';
import { appConfig } from '../../runtime/config';
import { format } from '../../runtime/dates';
import { fire } from '../../runtime/events';
import { invoke } from '../../runtime/forms';
import { rowsOf } from '../../runtime/reading';
import { getVal, isJSONNull } from '../../runtime/records';
import type { Complete } from '../../runtime/transport';
import type { LoginUser, RequestResult, ServerRecord } from '../../runtime/types';
import { isArray, isFunction } from '../../runtime/values';
import { showToast } from '../../ui/toast';
import { getUserDevice, updateUserDevice } from './accounts';
import { keepPassword } from './keptPasswords';
import { userOnPhone } from './loginPhone';
import { storedUser } from './storedUser';
import { getLocation } from '../stores/places';

/**
 * Logs a user in and stores the session. The session is stored only if the user is still employed and may use this
 * phone, in case accounts are bound to phones. Otherwise the stored session stays as it was. `isWanted` is called last:
 * an automatic login must not replace a login that the user has made by hand meanwhile.
 */
export async function login(
  ucode: string,
  pwd: string,
  callback?: Complete<RequestResult<LoginUser>>,
  isWanted = () => true,
): Promise<RequestResult<LoginUser>> {
  const result = await invoke('login', { usercode: escape(ucode || ''), password: escape(pwd || '') });
  if (!result.data?.SESSIONKEY) {
    // Any answer without a session is a refusal, also one with only a message.
    Object.assign(result, { success: false, unanswered: result.unanswered && isJSONNull(result.data) });
  } else {
    const refusal = (await findRefusal(result.data)) ?? (isWanted() ? undefined : { msg: '', unanswered: true });
    if (refusal) Object.assign(result, refusal, { success: false, data: undefined });
    else await keep(Object.assign(result.data, { _usercode: ucode }), pwd);
  }
  answer(callback, result);
  return result;
}

async function keep(user: LoginUser & { _usercode: string }, password: string): Promise<void> {
  api.getLoginUser(user);
  await keepPassword(user._usercode, password);
  fire('userInfo', [user]);
  setTimeout(loginLog, 1000);
}

/** The reason why the user may not log in. A check without an answer refuses too; the caller may then try again. */
type Refusal = Pick<RequestResult, 'msg' | 'unanswered'> | undefined;

/** Checks whether the user may log in. The requests already use the new session, which only this page knows until then. */
async function findRefusal(user: LoginUser): Promise<Refusal> {
  const before = api._loginUser_;
  api._loginUser_ = user;
  const refusal = (await checkEmployment(user)) ?? (await checkBinding(user));
  if (!refusal) {
    keepRoles(user);
    await keepStore(user);
  }
  api._loginUser_ = refusal ? before : undefined;
  return refusal;
}

async function checkEmployment(user: LoginUser): Promise<Refusal> {
  const { success, unanswered, data: own } = await askOwnRecord(getVal(user, 'USERID', '1'));
  if (!success || !own) return { msg: '获取用户信息失败', unanswered };
  if (String(getVal(own, 'user_leave', '1')) === '1') return { msg: '当前用户已离职不允许登录' };
  user.USER_SEX = getVal(own, 'USER_SEX', '1');
  user.USERPHOTO = getVal(own, 'USER_IMG', '1') || user.USERPHOTO;
  return undefined;
}

async function checkBinding(user: LoginUser): Promise<Refusal> {
  if (String(appConfig().checkUserDevice) !== '1') return undefined;
  const { success, unanswered, msg, data } = await getUserDevice(getVal(user, 'USERID', '1'));
  if (!success) return { msg, unanswered };
  const bound = getVal(data, 'deviceId', '1');
  if (bound === globalThis.device?.facts.deviceId) return undefined;
  if (bound && String(getVal(data, 'isBind', '1')) === '1') return { msg: '账号已绑定其他设备，不允许在当前设备登录' };
  void updateUserDevice();
  return undefined;
}

/**
 * Keeps the roles of the last session, for as long as those of the new one can't be read. Roles seldom change, and
 * without them the user could not go on working.
 */
function keepRoles(user: LoginUser): void {
  const { USERID, ROLES, _formerRoles } = storedUser();
  if (String(USERID) === String(user.USERID)) user._formerRoles = ROLES ?? _formerRoles;
}

/** The user in the store where she works today. Another store than her own is chosen only for the day on which she helps out. */
export function inTodaysStore(user: LoginUser): LoginUser {
  const { DEPARTID, _ownStore = DEPARTID, _chosenOn } = user;
  const isToday = _chosenOn === format(new Date(), 'yyyy-MM-dd');
  return isToday || DEPARTID === _ownStore ? user : { ...user, DEPARTID: _ownStore, DEPOTINF: undefined };
}

/**
 * Keeps the store that the user had chosen before, if she may still work there. Otherwise her sales would suddenly be
 * booked to her own store, and taken from its stock.
 */
async function keepStore(user: LoginUser): Promise<void> {
  user._ownStore = user.DEPARTID;
  const { USERID, DEPARTID, _ownStore } = inTodaysStore(storedUser());
  if (String(USERID) !== String(user.USERID)) return;
  if (String(DEPARTID) !== String(user.DEPARTID)) {
    if (!_ownStore || String(DEPARTID) === String(_ownStore)) return;
    const request = { user_id: user.USERID, system_type: 11 };
    const { success, data } = await invoke('keloBrelService.service.user.QueryUserDepartmentService', request);
    const isHers = rowsOf(data).some((store) => String(getVal(store, 'department_id', '1')) === String(DEPARTID));
    if (success && !isHers) return;
  }
  // The user may have chosen another store during the request.
  const { DEPARTID: chosen, DEPOTINF, _chosenOn } = inTodaysStore(storedUser());
  Object.assign(user, { DEPARTID: chosen, DEPOTINF, _chosenOn });
}

/** Adds the login to the server's log: the user, the place and the phone. */
export async function loginLog(callback?: Complete): Promise<RequestResult> {
  const who = userOnPhone();
  const place = await getLocation(null, () => {});
  return invoke(
    'com.kelo.web.service.mobilePhone.test.MobileUsersInsertService',
    {
      ...who,
      ...(place && { province: place.province ?? '', city: place.city ?? '', area: place.district ?? '' }),
      app_type: '0',
      operator: device.facts.operator,
      connectiontype: device.facts.connection(),
    },
    callback,
  );
}

async function askOwnRecord(user_id?: string): Promise<RequestResult<ServerRecord | undefined>> {
  const result = await invoke('keloBrelService.service.user.QueryDepotClerksubService', { user_id });
  return isArray(result.data) ? { ...result, data: result.data[0] } : result;
}

type Found = ((user: ServerRecord) => unknown) | null;
type Failed = (found: false, result: RequestResult) => unknown;

/**
 * Reads a user's record, by default that of the logged-in user. Null after a failure; without `fail` a toast shows the
 * reason.
 */
export async function getUserInfo(
  user_id?: string | Found,
  callback?: Found | Failed,
  fail?: Failed,
): Promise<ServerRecord | null> {
  if (isFunction(user_id)) return getUserInfo(undefined, user_id, callback as Failed);
  const result = await askOwnRecord(user_id || api.getLoginUser().USERID);
  if (!result.success) {
    if (fail) answer(fail, false, result);
    else void showToast(result.msg || '查询用户详细信息失败');
    return null;
  }
  answer(callback, result.data);
  return result.data ?? null;
}
