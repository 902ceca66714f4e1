import { userInfo } from '../../runtime/start';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';

type Callback = (value: string) => unknown;
type Failed = (message: string) => unknown;

/**
 * Reads a setting of the server for a store, a user or, without `ads_id`, the company; "" when it is empty. After a
 * failure the promise gives undefined, and the callback isn't called; the reason goes to `istask` if that is a
 * function, otherwise it is shown to the user. With `istask` the page's loading overlay waits for the answer, unless
 * `isCovered` is false.
 */
export async function getSystemParameter(
  param_code: string,
  ads_id?: string | Callback | null,
  callback?: Callback | boolean | Failed | null,
  istask?: boolean | Failed,
  isCovered = Boolean(istask),
): Promise<string | undefined> {
  if (typeof ads_id === 'function') return getSystemParameter(param_code, '', ads_id, callback as boolean | Failed);
  const service = 'miraBillsService.archives.QuerySysParameterService';
  const v1 = { param_code, ads_id: ads_id ?? '' };
  const result = await VekApi.invokeV3Java(service, { v1 }, null, isCovered);
  if (!result.success) {
    const message = result.error || result.msg || `获取系统参数(${param_code})失败`;
    if (typeof istask === 'function') istask(message);
    else void VekApiUI.showToast(message);
    return undefined;
  }
  // The unread text is used, because a setting as "false" or "{…}" would otherwise turn into another kind of value.
  const given = result._data;
  const value = VekApi.isNullOrEmpty(given) || given === '空' ? '' : typeof given === 'string' ? given : JSON.stringify(given);
  VekApi.callFunction(callback, value);
  return value;
}

const asked = new Map<string, Promise<string | undefined>>();

/** Like `getSystemParameter`, for a setting that every row of a list needs: rows that ask at the same time share the answer. */
export function shareSystemParameter(param_code: string, ads_id = ''): Promise<string | undefined> {
  const key = `${param_code},${ads_id}`;
  const value = asked.get(key) ?? getSystemParameter(param_code, ads_id).finally(() => asked.delete(key));
  asked.set(key, value);
  return value;
}

/**
 * The address under which all uploaded files are found. It is read after each login and then kept. Undefined while
 * nobody is logged in, and after a failure, which is shown to the user unless `isQuiet`.
 */
export async function getFileServerURL(
  re?: boolean | Callback | Callback[],
  call?: Callback | Callback[],
  isQuiet = false,
): Promise<string | undefined> {
  if (typeof re === 'function' || Array.isArray(re)) return getFileServerURL(false, re);
  if (!userInfo?.USERID) return undefined;
  let address = re === true ? '' : VekApi.storage('FileServerURL');
  if (!address) {
    address = (await getSystemParameter('6001', userInfo.USERID, null, isQuiet ? () => {} : undefined)) ?? '';
    if (!address) return undefined;
    VekApi.storage('FileServerURL', address);
  }
  for (const callback of [call].flat()) VekApi.callFunction(callback, address);
  return address;
}

function joinShop(root: string, path?: string): string {
  if (!root || typeof path !== 'string') return root;
  const address = /^https?:\/\//.test(root) ? root : `http://${root}`;
  return `${address.replace(/\/$/, '')}/${path.replace(/^\//, '')}`;
}

/** The full address of a page in the members' WeChat shop, as "Vip/Bind"; empty when the company has no shop. */
export async function getWXShopUrl(url: string, re?: boolean | Callback | null, call?: Callback): Promise<string | undefined> {
  if (typeof re === 'function') return getWXShopUrl(url, false, re);
  if (!userInfo?.USERID) return undefined;
  let root: string | null | undefined = re === true ? '' : VekApi.storage('WXSHOPURL');
  if (!root) {
    root = await getSystemParameter('1070', userInfo.USERID);
    if (root === undefined) return undefined;
    VekApi.storage('WXSHOPURL', root);
  }
  const address = joinShop(root, url);
  VekApi.callFunction(call, address);
  return address;
}

/** The address of a home page. The setting may be "index_my", "html/index_my.html" or the full address. */
function homePage(value: string): string {
  const path = value.replace(/^fs:\/\/widget\//, '').replace(/^\//, '');
  return `fs://widget/${path.startsWith('html/') ? '' : 'html/'}${path.split('.')[0]}.html`;
}

/** The address of the user's own home page. With `re` it is read again, and the callback is called only if it has changed. */
export async function getIndexUrl(call?: Callback, re?: boolean): Promise<string | undefined> {
  if (!userInfo?.USERID) return undefined;
  const kept = VekApi.storage('INDEXURL');
  if (kept && re !== true) {
    VekApi.callFunction(call, kept);
    return kept;
  }
  const value = await getSystemParameter('1072', userInfo.USERID);
  if (!value) return undefined;
  const address = homePage(value);
  if (address === kept) return undefined;
  VekApi.storage('INDEXURL', address);
  VekApi.callFunction(call, address);
  return address;
}

/** All settings that this phone keeps, or one of them. */
export function getStorageSetting(key?: string): any {
  const settings = VekApi.getJson(VekApi.storage('setting'));
  return key ? settings[key] : settings;
}

/** Keeps one setting. A record or its JSON text replaces all settings. Returns the settings that are kept now. */
export function setStorageSetting(key: string | Record<string, unknown>, ...val: [val?: unknown]): Record<string, any> {
  if (VekApi.isObject(key)) VekApi.storage('setting', JSON.stringify(key));
  else if (typeof key === 'string')
    VekApi.storage('setting', val.length ? JSON.stringify({ ...getStorageSetting(), [key]: val[0] }) : key);
  return getStorageSetting();
}

/** Removes the current user and her data from the phone before another user logs in. */
export async function doRelogWork(): Promise<void> {
  const { _usercode } = VekApi.getJson(VekApi.storage('userinfo'));
  for (const key of ['WXSHOPURL', 'FileServerURL', 'PosBillID', 'userinfo']) VekApi.storage(key, '');
  VekApi.loginUser = null;
  if (_usercode) await globalThis.device?.secrets.remove(`password:${_usercode}`);
}
