import { userInfo } from '../../runtime/start';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';

type Callback = (value: string) => unknown;
type Failed = (message: string) => unknown;

/**
 * Reads a setting of the server for a store, a user or, without `ads_id`, the company; "" when it is empty. A failure is
 * shown, or told to `istask` when that is a function; the callback is not called then, and the promise gives undefined.
 * With `istask` the page's loading overlay waits for the answer, unless `isCovered` is false.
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
  // Read as a reply's data, "false" or "{…}" would be no text any more.
  const given = result._data;
  const value = VekApi.isNullOrEmpty(given) || given === '空' ? '' : typeof given === 'string' ? given : JSON.stringify(given);
  VekApi.callFunction(callback, value);
  return value;
}

const kept = new Map<string, Promise<string | undefined>>();

/** The same for what all rows of a list need: the server is asked once while the page is open, and again after a failure. */
export function keepSystemParameter(param_code: string, ads_id = ''): Promise<string | undefined> {
  const key = `${param_code},${ads_id}`;
  const value = kept.get(key) ?? getSystemParameter(param_code, ads_id);
  kept.set(key, value);
  void value.then((known) => known === undefined && kept.delete(key));
  return value;
}

/**
 * The root of all uploaded files, read once after each login and then kept. Undefined while nobody is logged in, and after
 * a failure, which is shown unless `isQuiet`.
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

/** An address in the members' shop on WeChat, as "Vip/Bind"; empty when the company has no shop. */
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

/** "index_my", "html/index_my.html" and the full address all lead to the same page. */
function homePage(value: string): string {
  const path = value.replace(/^fs:\/\/widget\//, '').replace(/^\//, '');
  return `fs://widget/${path.startsWith('html/') ? '' : 'html/'}${path.split('.')[0]}.html`;
}

/** The user's own home page. What was read again is called back only when it has changed. */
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

/** The settings that this phone keeps, or one of them. */
export function getStorageSetting(key?: string): any {
  const settings = VekApi.getJson(VekApi.storage('setting'));
  return key ? settings[key] : settings;
}

/** Keeps one setting, or a record or its JSON text in place of all. Answers what is kept now. */
export function setStorageSetting(key: string | Record<string, unknown>, ...val: [val?: unknown]): Record<string, any> {
  if (VekApi.isObject(key)) VekApi.storage('setting', JSON.stringify(key));
  else if (typeof key === 'string')
    VekApi.storage('setting', val.length ? JSON.stringify({ ...getStorageSetting(), [key]: val[0] }) : key);
  return getStorageSetting();
}

/** Forgets who was logged in and what was theirs, before somebody else logs in. */
export async function doRelogWork(): Promise<void> {
  const { _usercode } = VekApi.getJson(VekApi.storage('userinfo'));
  for (const key of ['WXSHOPURL', 'FileServerURL', 'PosBillID', 'userinfo']) VekApi.storage(key, '');
  VekApi.loginUser = null;
  if (_usercode) await globalThis.device?.secrets.remove(`password:${_usercode}`);
}
