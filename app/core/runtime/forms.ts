import { api } from './api';
import { answer } from './callbacks';
import { appConfig } from './config';
import { noteRequest } from './history';
import { getFloatValue } from './numbers';
import { extend, getJson, getVal } from './records';
import { doneTask, queue, send } from './register';
import type { Complete, ReplyHook } from './transport';
import type { LegacyResult, LoginUser, PagedData, RequestResult } from './types';
import { isFunction, isNullOrEmpty, isNumber, isObject } from './values';

type Params = Record<string, any> | null;
/** The last arguments of every call. With `isTask` false the page's loading overlay doesn't wait for the answer. */
type Ending<Callback> = [complete?: Callback | null, isTask?: boolean, beforeparseResult?: ReplyHook];
type Answering<T> = Ending<Complete<RequestResult<T>>>;

/** The names that have their own address on the server. */
const endpoints: Record<string, string> = {
  login: 'login',
  UploadFile: 'UploadFile',
  upload: 'UploadFile',
  Method: 'Method',
  method: 'Method',
  SavePassword: 'SavePassword',
  savePassword: 'SavePassword',
  GetRootUser: 'GetRootUser',
  getRootUser: 'GetRootUser',
  ResetPassword: 'ResetPassword',
  resetpassword: 'ResetPassword',
  Microservice: 'Microservice',
  microservice: 'Microservice',
  getAppConfig: 'getAppConfig',
  getappconfig: 'getAppConfig',
};

function addressOf(apiUrl: string, method: string): string {
  let base = /^https?:\/\//.test(apiUrl) ? apiUrl : `http://${apiUrl}`;
  base = base.replace(/\/$/, '');
  if (!/\/mobile|\/httpapi/.test(base)) base += '/mobile';
  return Object.hasOwn(endpoints, method) ? `${base}/${endpoints[method]}` : `${base}/api?method=${method}`;
}

type ResultListener = (result: RequestResult, request: { method: string; params: unknown }) => void;
const listeners: ResultListener[] = [];

/** Adds a listener for the result of every call to the server. */
export function onResult(listener: ResultListener): void {
  listeners.push(listener);
}

/**
 * Renews the login of the user whose call was refused. The answer is "" if the call may be sent once more, otherwise
 * the reason why not.
 */
type Renew = (sender: LoginUser) => Promise<string>;
export const sessionEnded = '登录信息已失效，请重新登录';
let renew: Renew = async () => sessionEnded;

export function renewSessionsBy(renewal: Renew): void {
  renew = renewal;
}

const signIns = ['login', 'getRootUser'];
const hasSessionEnded = ({ success, msg }: RequestResult) => !success && String(msg).includes('mira Invalid Token');
const sessionOf = ({ SESSIONKEY, TOKEN }: LoginUser) => ({ SessionKey: SESSIONKEY ?? '', token: TOKEN ?? '' });

function refuse(msg: string, complete?: Complete): RequestResult {
  const result = { success: false, msg, data: '', unanswered: true };
  doneTask();
  answer(complete, result);
  return result;
}

/**
 * Calls a service of the server by its name. Some services need another function: names like "miraBills…" and
 * "miraStock…" by `invokeV3Java`, paths like "mira-service-…" by `microservice`, codes of four characters by
 * `invokeOld`.
 *
 * The promise never rejects: look at `success` and `msg`. Parameters `pageIndex` and `pageSize` ask for a page: `data`
 * then holds the rows in `data.data` and their count in `data.TOTAL`. A numeric `timeout` among the parameters is this
 * request's own, in milliseconds, unless the configuration has one for all.
 */
export async function invoke<T = any>(
  method: string,
  params?: Params | string,
  ...[complete, isTask, beforeparseResult]: Answering<T>
): Promise<RequestResult<T>> {
  if (!method || typeof method !== 'string') return refuse('业务方法不能为空', complete);
  const config = appConfig();
  if (!config.api_url || !config.signKey) return refuse('获取应用配置信息失败', complete);
  const url = addressOf(config.api_url, method);
  const user = api.getLoginUser();
  const timeout = isNumber(config.timeout) ? { timeout: config.timeout } : {};

  const result = await (isTask === false ? send : queue)({
    url,
    data: typeof params === 'string' ? params : { ...params, ...timeout },
    dataType: 'json',
    header: sessionOf(user),
    beforeparseResult,
    async again(refused) {
      if (!hasSessionEnded(refused) || signIns.includes(method)) return undefined;
      const failure = await renew(user);
      if (!failure) return { header: sessionOf(api.getLoginUser()) };
      // The server hasn't looked at the request: a change wasn't made, but a payment about which it asked may have been.
      Object.assign(refused, { msg: failure, unanswered: 'undone' });
      return undefined;
    },
    complete(ended) {
      // The call was refused even with a new session.
      if (hasSessionEnded(ended)) {
        Object.assign(ended, { msg: sessionEnded, unanswered: 'undone' });
        globalThis.device?.events.send('userLogInvalid', {});
      }
      answer(complete, ended);
    },
  });
  noteRequest(config, url, method, params, result);
  for (const listener of listeners) answer(listener, result, { method, params });
  return result;
}

/** A request whose field `method_id` names the service. Parameters without a value aren't sent. */
const requestFor = (method_id: string, params: unknown): Record<string, any> => extend({ method_id }, getJson(params));

/** Calls an old service. `read` gets the result before anybody else. */
const invokeLegacy = (params: Params, ...[read, ...ending]: Answering<any>) =>
  invoke(
    'method',
    params,
    (result) => {
      // The server answers an unknown code with a bare text.
      const isUnknown = typeof result._data === 'string' && result._data.startsWith('未找到业务配置文件');
      if (isUnknown) Object.assign(result, { success: false, msg: result._data, data: '', unanswered: false });
      // Callers read `status` without a check, so even an empty answer needs one.
      if (result.success && result._s_?.data === null) result.data = { status: 1, msg: result.msg };
      read?.(result);
    },
    ...ending,
  );

/** The result for a failure without a readable answer of the server. */
const failed = ({ msg, unanswered }: RequestResult): LegacyResult => ({
  status: -1,
  msg,
  ...(unanswered && { unanswered }),
});

/** Calls an old service by its four-character code. `status` 1 means success; the answer is in `obj`. */
export async function invokeOld<T = any>(
  method_id: string,
  params?: Params,
  ...[complete, ...ending]: Ending<(legacy: LegacyResult<T>, result: RequestResult) => unknown>
): Promise<LegacyResult<T>> {
  const { data } = await invokeLegacy(
    requestFor(method_id, params),
    (result) => {
      if (!result.success) result.data = failed(result);
      answer(complete, result.data, result);
    },
    ...ending,
  );
  return data;
}

type LegacyPage<T> = LegacyResult & { data?: Omit<PagedData<T>, 'PAGESIZE'> };

/** Like `invokeOld`, for one page of a list: the rows are in `data.data`, their count in `data.TOTAL`. */
export async function invokeOldPage<T = any>(
  page: number | string,
  pageSize: number | string,
  method_id: string,
  params?: Params,
  ...[complete, ...ending]: Ending<(legacy: LegacyPage<T>) => unknown>
): Promise<LegacyPage<T>> {
  const index = Math.max(1, getFloatValue(page, 0));
  const size = Math.max(0, getFloatValue(pageSize, 0)) || 10;
  const range = { start: (index - 1) * size, end: index * size };
  const result = await invokeLegacy({ ...requestFor(method_id, params), ...range }, null, ...ending);
  let legacy: LegacyPage<T> = result.unanswered || !isObject(result.data) ? failed(result) : (result.data as LegacyResult);
  if (legacy.obj) {
    const { status, msg, obj } = legacy;
    const TOTAL = getFloatValue(obj.total);
    const data = { PAGEINDEX: index, TOTAL, PAGECOUNT: Math.ceil(TOTAL / size), data: obj.data };
    legacy = { status, msg, _data: legacy, data };
  }
  answer(complete, legacy);
  return legacy;
}

/** Removes a field from the parameters, in any letter case, and returns its value. */
function take(params: Record<string, any>, name: string): any {
  const value = getVal(params, name, '1');
  if (isNullOrEmpty(value)) return undefined;
  for (const key of [name, name.toLowerCase(), name.toUpperCase()]) delete params[key];
  return value;
}

/** Separates the page's number and size, 0 where they are missing, from the other parameters. */
function splitPaging(params: unknown) {
  const others: Record<string, any> = { ...getJson(params) };
  const [pageIndex, pageSize] = ['pageIndex', 'pageSize'].map((name) => getFloatValue(take(others, name)));
  return { pageIndex, pageSize, others };
}

/** Calls a service of the third generation, which reads its parameters from `v1`. */
export function invokeV3Java<T = any>(method_id: string, params?: Params, ...ending: Answering<T>): Promise<RequestResult<T>> {
  const dataJson = { ...params };
  const paging = { pageIndex: take(dataJson, 'pageIndex'), pageSize: take(dataJson, 'pageSize') };
  return invoke(
    method_id,
    { method: method_id, dataJson, ...paging, contentType: 'application/json', invokeV3Java: true },
    ...ending,
  );
}

/** Like `invokeV3Java`, for one page of a list: plain parameters become the filters of `v1`. */
export function invokeV3JavaPage<T = any>(
  method_id: string,
  params?: Params,
  ...ending: Answering<T>
): Promise<RequestResult<T>> {
  const { pageIndex, pageSize, others } = splitPaging(params);
  const v1 = { pageNumber: pageIndex, pageSize, showPageNo: true, filterFields: [] as { key: string; value: unknown }[] };
  if (isObject(getVal(others, 'v1', '1'))) extend(v1, take(others, 'v1'), true);
  const records: Record<string, any> = {};
  for (const [key, value] of Object.entries(others)) {
    if (isObject(value)) records[key] = value;
    else if (!isFunction(value)) v1.filterFields.push({ key, value: value ?? '' });
  }
  return invokeV3Java(method_id, { v1, ...records, pageIndex, pageSize }, ...ending);
}

/** Calls a micro-service by its path. `method_type` "GET" or "POST" sets the method with which the gateway calls the service. */
export function microservice<T = any>(
  method_id: string,
  params?: Params | string,
  ...ending: Answering<T>
): Promise<RequestResult<T>> {
  const request = requestFor(method_id, params);
  request.content_type = getVal(request, 'content_type', '1') || 'application/x-www-form-urlencoded;charset=UTF-8';
  if (request.content_type === 'application/json') request.contentType = request.content_type;
  return invoke('Microservice', request, ...ending);
}

/** Like `microservice`, for one page of a list. */
export function microservicePage<T = any>(
  method_id: string,
  params?: Params | string,
  ...ending: Answering<T>
): Promise<RequestResult<T>> {
  const { pageIndex, pageSize, others } = splitPaging(params);
  return microservice(method_id, { ...others, pageIndex, pageSize }, ...ending);
}
