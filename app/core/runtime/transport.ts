import $ from 'jquery';
import type { HttpAnswer } from '../../../device/contract';
import { getJson } from './records';
import { readReply, unreadable } from './replies';
import type { RequestResult } from './types';
import { isNumber, isObject } from './values';

/**
 * The data to send. Some fields are options for sending: `timeout` in milliseconds, `contentType`, `charset` and
 * `isAsync` false. `apiAjax` 1 uploads the local `files`, given by field, and reports the percentage to `onProgress`.
 */
export type RequestData = Record<string, any> | string;
export type Complete<T = RequestResult> = ((result: T) => unknown) | null;
/** Gets the server's reply before it is read, and may return another in its place. */
export type ReplyHook = (reply: any) => unknown;

export interface RequestTask {
  url: string;
  data?: RequestData;
  /** Options for sending, which aren't sent themselves. The same options in the data take precedence. */
  options?: Record<string, unknown>;
  /** Called after an answer, with the result and the raw reply. */
  success?: ((result: RequestResult, raw: unknown) => unknown) | null;
  /** Called when there was no answer. */
  error?: Complete;
  /** Called last, after an answer and without one. */
  complete?: Complete;
  /** "json", or else the answer is read as a text. */
  dataType?: string;
  requestType?: string;
  header?: Record<string, string> | null;
  beforeparseResult?: ReplyHook;
  /** Gets the result before anybody else. If it returns changes to the request, the request is sent once more with them. */
  again?: (result: RequestResult) => Promise<Partial<RequestTask> | undefined>;
  /** The time at which a request of the page's register was sent; it serves as the request's id. */
  taskid?: number;
}

interface Sending {
  url: string;
  method: 'GET' | 'POST';
  /** Fields, or the text of the body. */
  body: RequestData;
  contentType: string;
  timeout: number;
  isAsync: boolean;
  headers: Record<string, string>;
  tag?: string;
}

type Reply = { ok: true; text: string; raw: unknown } | { ok: false; result: Partial<RequestResult> };

const formType = 'application/x-www-form-urlencoded';
const defaultTimeoutMilliseconds = 30_000;

/** Sends one request and reads the answer. `raw` is the unread answer, undefined when there was none. */
export async function transmit(task: RequestTask): Promise<{ result: RequestResult; raw?: unknown }> {
  const sentAt = Date.now();
  const { data = {}, dataType, beforeparseResult } = task;
  const sending = prepare(task, isObject(data) ? { ...data, _request_time_: sentAt } : data);
  const isConnected = globalThis.device?.facts.connection() !== 'none';
  const reply = await (isObject(data) && String(data.apiAjax) === '1' ? byDevice(sending) : byPage(sending));

  const result: RequestResult = { success: false, msg: '', data: '' };
  // Without a connection nothing has left the phone.
  if (!reply.ok) Object.assign(result, reply.result, { unanswered: isConnected || 'undone' });
  else if (dataType === 'json') Object.assign(result, read(reply.text, data, beforeparseResult));
  else Object.assign(result, { success: true, data: reply.text });
  result.times = Date.now() - sentAt;
  return { result, raw: reply.ok ? reply.raw : undefined };
}

const isTimeout = (value: unknown) => isNumber(value) && Number(value) >= 0;

function prepare(task: RequestTask, data: RequestData): Sending {
  const options: Record<string, any> = { ...task.options, ...(isObject(data) && data) };
  const { contentType = formType, charset, timeout, isAsync, invokeV3Java } = options;
  const isJson = contentType === 'application/json';
  // The third generation of services reads JSON, but under the content type of a form.
  const type = isJson && invokeV3Java === true ? formType : contentType;
  return {
    url: task.url,
    method: task.requestType?.toLowerCase() === 'get' ? 'GET' : 'POST',
    body: typeof data === 'string' ? data : bodyOf(data, isJson),
    contentType: charset ? `${type}; charset=${charset}` : type,
    timeout: isTimeout(timeout) ? Number(timeout) : defaultTimeoutMilliseconds,
    isAsync: isAsync !== false,
    headers: task.header ?? {},
    tag: task.taskid?.toString(),
  };
}

function bodyOf(data: Record<string, any>, isJson: boolean): RequestData {
  const { contentType: _, invokeV3Java: __, ...fields } = data;
  if (isTimeout(fields.timeout)) delete fields.timeout;
  return isJson ? JSON.stringify(fields) : fields;
}

function read(text: string, request: RequestData, hook?: ReplyHook): RequestResult {
  let reply: any;
  try {
    // Some services confirm with a bare "true" or "1".
    if (/^(true|1)$/.test(text.trim())) return { success: true, msg: '', data: {}, _s_: { success: true } };
    reply = getJson(text.trim() ? JSON.parse(text) : {});
    if (hook) reply = hook(reply) || reply;
    const isForm = !isObject(request) || request.contentType !== 'application/json';
    return readReply(reply, hook ? getJson(request) : request, isForm);
  } catch (errorThrowable) {
    return { success: false, msg: unreadable, data: '', unanswered: true, _data: text, errorThrowable, _result: reply };
  }
}

function byPage(sending: Sending): Promise<Reply> {
  const { url, method, body, contentType, timeout, isAsync, headers } = sending;
  return new Promise((resolve) => {
    $.ajax({
      url,
      method,
      contentType,
      timeout,
      headers,
      async: isAsync,
      data: body,
      // A text must go out unchanged: the library would turn "%20" inside it into "+".
      processData: typeof body !== 'string',
      dataType: 'text',
    })
      .done((text, _, request) => resolve({ ok: true, text: text ?? '', raw: request }))
      .fail((request, status, error) => {
        const msg = failureText(request.status, status);
        resolve({ ok: false, result: { msg, _data: request.responseText ?? '', errorThrowable: error, XMLRequest: request } });
      });
  });
}

const [timedOut, cutOff] = ['网络连接异常,请求超时', '网络异常,请求中断'];
export const isNetworkFailure = (msg: string): boolean => msg === timedOut || msg === cutOff;

function failureText(code: number, status: string): string {
  if (status === 'timeout') return timedOut;
  if (status === 'abort' || code === 0) return cutOff;
  return '服务器暂时没有响应';
}

async function byDevice(sending: Sending): Promise<Reply> {
  const { url, method, body, contentType, timeout, headers, tag } = sending;
  const { files, onProgress, ...values } = typeof body === 'string' ? {} : body;
  const content = typeof body === 'string' ? { body } : { values, files };
  const reply: HttpAnswer | undefined = await globalThis.device?.http.request({
    url,
    contentType,
    timeout,
    headers,
    tag,
    onProgress,
    method: method === 'GET' ? 'get' : 'post',
    ...content,
  });
  if (reply?.ok) return { ok: true, text: reply.body, raw: reply };
  const { code = 0, status, body: rbody, error = '' } = reply ?? {};
  const msg = ['连接错误', '超时', '授权错误', '数据类型错误'][code] ?? '';
  return {
    ok: false,
    result: { msg: msg && status ? `${msg}(${status})` : msg, error_des: error, ...(code === 2 ? { rbody } : {}) },
  };
}
