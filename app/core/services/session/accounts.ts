import { api } from '../../runtime/api';
import { answer } from '../../runtime/callbacks';
import { invoke, invokeOld, invokeV3Java } from '../../runtime/forms';
import { getFloatValue } from '../../runtime/numbers';
import { extend, getJson, getVal } from '../../runtime/records';
import { send } from '../../runtime/register';
import type { Complete } from '../../runtime/transport';
import type { LegacyResult, LoginUser, RequestResult, ServerRecord } from '../../runtime/types';
import { isArray, isFunction, isObject } from '../../runtime/values';
import { showToast } from '../../ui/toast';
import { getPassword } from './keptPasswords';
import { userOnPhone } from './loginPhone';

type Params = Record<string, any>;
type Callback<T = any> = ((value: T) => unknown) | null;

const firstRow = (data: unknown) => (isArray(data) ? data[0] : data);

/** Finds users by their mobile number or id. */
export const user = {
  /** Asks whether a mobile number belongs to a user. */
  async checkMobile(
    mobile: string,
    callback?: ((found: boolean, result: RequestResult) => unknown) | null,
  ): Promise<RequestResult> {
    const result = await invokeV3Java('miraBillsArchivesService.archives.CheckUserByMobileService', { v1: { mobile } });
    answer(callback, result.success, result);
    return result;
  },

  /** The id of the user with this mobile number; empty when there is none, or when the request has failed. */
  async getUserIdByMobile(mobile: string, callback?: ((id: string, result: RequestResult) => unknown) | null): Promise<string> {
    const result = await invokeV3Java('miraBillsArchivesService.archives.GetUserIdByMobileService', { v1: { mobile } });
    // After a refusal the result's `data` holds the whole reply, not an id.
    const id = result.success ? result.data : '';
    answer(callback, id, result);
    return id;
  },

  /** The user's record, or undefined when there is none. */
  async getInfoByUserId(
    user_id: string,
    callback?: ((found: ServerRecord | undefined, result: RequestResult) => unknown) | null,
  ): Promise<ServerRecord | undefined> {
    const result = await invoke('keloBrelService.service.user.QueryDepotClerksubService', { user_id });
    const record = firstRow(getJson(result.data));
    const found = getVal(record, 'user_id', '1') ? record : undefined;
    answer(callback, found, result);
    return found;
  },
};

async function askForCode(method: string, failure: string, v1: Params, callback?: Callback<void>): Promise<boolean> {
  const { success, msg, unanswered } = await invokeV3Java(`miraBillsSmsService.sms.${method}`, { v1 });
  if (success) answer(callback);
  else void showToast(unanswered ? msg : failure + msg);
  return success;
}

/** Codes that are sent by SMS. The callbacks are called only after a success; a failure is shown to the user. */
export const smscode = {
  /** Sends a code to a mobile number. */
  get: (mobile: string | Params, callback?: Callback<void>): Promise<boolean> =>
    askForCode('CreateChkCode', '生成短信验证码失败：', isObject(mobile) ? { ...mobile } : { mobile_number: mobile }, callback),

  /** Checks the code that the user has typed. */
  check(mobile: string | Params, code?: string | Callback<void>, callback?: Callback<void>): Promise<boolean> {
    const failure = '验证短信验证码失败：';
    if (isObject(mobile)) return askForCode('ValidateSmsChkCode', failure, { ...mobile }, code as Callback<void>);
    return askForCode('ValidateSmsChkCode', failure, { mobile_number: mobile, mobile_chkcode: code }, callback);
  },
};

type OfStrength = ((legacy: LegacyResult, result: RequestResult) => unknown) | null;

/** Asks whether a password is strong enough (`status` 1), by default the one that the phone keeps for logging in again. */
export async function checkPassStrength(
  password?: string | OfStrength,
  callback?: OfStrength,
): Promise<LegacyResult | undefined> {
  if (isFunction(password)) return checkPassStrength(undefined, password);
  const asked = password || (await getPassword());
  return asked ? invokeOld('BCG2', { password: asked }, callback) : undefined;
}

/** Fails when the user's password has expired or will expire soon; `v1` in the data tells which of the two. */
export const checkPassValidateDate = (callback?: Complete): Promise<RequestResult> =>
  invokeV3Java('miraBillsArchivesService.archives.CheckPwdEffeAndFailReminDayService', {}, callback);

/** Tells the server that the password was changed, so that its period of validity starts anew. */
export async function updatePassEffectiveDate(user_id?: string | Complete, callback?: Complete): Promise<RequestResult> {
  if (isFunction(user_id)) return updatePassEffectiveDate(undefined, user_id);
  const userId = user_id || api.getLoginUser().USERID || '';
  return invokeV3Java('miraBillsArchivesService.archives.UpdatePasswordEffectDateService', { v1: { userId } }, callback);
}

/** Reports that a page was opened. This is done only for pages of the app's writable copy, and only while a user is logged in. */
export async function appMonitor(address: string, callback?: Complete): Promise<RequestResult | undefined> {
  const { SESSIONKEY, DEPARTID, USERID, USERNAME } = api.getLoginUser();
  if (!SESSIONKEY || typeof address !== 'string' || !address.startsWith('fs://')) return undefined;
  const { menu_id, title } = globalThis.device?.page.params ?? {};
  return invoke(
    'com.kelo.web.service.appControl.AppControlInsertService',
    {
      depot_id: DEPARTID,
      user_id: USERID,
      user_name: USERNAME,
      html_name: address.replace('fs://widget/html/', '').split('?')[0],
      menu_id,
      function_name: title,
      app_type: '0',
    },
    callback,
  );
}

/** The phone to which an account is bound: its `deviceId`, and `isBind` "1" while the binding is in force. */
export const getUserDevice = (user_id: string, callback?: Complete): Promise<RequestResult> =>
  invoke('keloBrelService.service.user.QueryUserDeviceService', { user_id }, callback);

/** Binds the logged-in user's account to this phone; "0" removes the binding. */
export async function updateUserDevice(is_bind?: string | number | Complete, callback?: Complete): Promise<RequestResult> {
  if (isFunction(is_bind)) return updateUserDevice(undefined, is_bind);
  const request = { ...userOnPhone(), is_bind: String(is_bind) === '0' ? '0' : '1' };
  return invoke('keloBrelService.service.user.UpdateUserDeviceService', request, callback);
}

/** The guest account for requests while nobody is logged in: put it into `VekApi._loginUser_`. False when the server has none. */
export async function getRootUser(
  callback?: ((root: LoginUser | false, result?: RequestResult) => unknown) | null,
): Promise<LoginUser | false> {
  const result = await invoke('getRootUser');
  const root = getJson(result.data);
  if (!getVal(root, 'SESSIONKEY')) {
    answer(callback, false, result);
    return false;
  }
  answer(callback, root);
  return root;
}

/** The WeChat shop for members of the user's store. A failure is shown to the user, and the callback isn't called. */
export async function getWechatShop(request?: Params | Callback, callback?: Callback): Promise<ServerRecord | undefined> {
  if (isFunction(request)) return getWechatShop({}, request);
  const query = extend({ depotId: api.getLoginUser().DEPARTID }, request);
  const result = await invoke('keloBrelService.service.wechatshop.QueryDepotVipUrlService', query);
  if (!result.success) {
    void showToast(result.msg || '获取当前店铺绑定的微信公众号信息失败');
    return undefined;
  }
  const shop = (isArray(result.data) && result.data[0]) || result.data || [];
  if (shop.wechat_vipurl) shop.wechat_vipurl = shop.wechat_vipurl.replace('?', '').replace('/api/qr.php', '');
  answer(callback, shop);
  return shop;
}

interface FollowLink {
  Url: string;
  codeUrl: '';
  expire_seconds: '';
}

/**
 * The link by which members follow this clerk on WeChat, in `Url`. A failure is shown to the user, and the callback
 * isn't called.
 */
export async function getUserQrcode(
  request?: Params | ((link: FollowLink, more: object) => unknown) | null,
  callback?: ((link: FollowLink, more: object) => unknown) | null,
): Promise<FollowLink | undefined> {
  if (isFunction(request)) return getUserQrcode({}, request);
  const shop = await getWechatShop(request as Params);
  if (!shop) return undefined;
  if (!shop.wechat_vipurl) {
    void showToast('当前店铺尚未配置店铺分组，或所在店铺分组尚未配置关注渠道，或尚未配置公众号档案（微会员地址）');
    return undefined;
  }
  const { DEPARTID: depot_id = '', USERID: clerk_id = '' } = api.getLoginUser();
  const query = new URLSearchParams({ appid: shop.pubaccount_id ?? '', depot_id, clerk_id });
  const result = await send({ url: `${shop.wechat_vipurl}/api/qr.php?${query}` });
  if (!result.success) return undefined;
  const { status, url, message } = getJson(result.data);
  if (getFloatValue(status) <= 0) {
    void showToast(message || '根据微会员地址生成二维码失败');
    return undefined;
  }
  const link: FollowLink = { Url: url, codeUrl: '', expire_seconds: '' };
  answer(callback, link, {});
  return link;
}
