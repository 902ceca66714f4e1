import { getFloatValue } from './numbers';
import { getJson, getVal } from './records';
import type { RequestResult } from './types';
import { isArray, isNullOrEmpty, isNumber, isObject } from './values';

export const unreadable = '解析数据出错';

/** Whether a value means "no": the server writes false, 0, "0", "" or "false". */
const isNo = (value: unknown) =>
  value === false || value === 0 || (typeof value === 'string' && (Number(value) === 0 || value.toLowerCase() === 'false'));

/** The text of a message. The server may wrap it in a record, or in the JSON text of one. */
const messageOf = (message: unknown) => getVal(getJson(message), 'message', '1') || message;

function dataOf(data: unknown): any {
  if (isNullOrEmpty(data)) return null;
  return typeof data === 'boolean' || isNumber(data) ? data : getJson(data, false);
}

const words = ['errMessage', 'errorMessage', 'error', 'msg', 'message'];
const sayNothing = new Set([...words, 'code']);

/**
 * Whether a reply is empty or has only a message, as a busy gateway sends it. Such a reply doesn't tell whether the
 * request was carried out.
 */
const isSilent = (reply: object) => Object.keys(reply).every((name) => sayNothing.has(name));

/** Separates the rows from the one or two records that the server may wrap around them. */
function unwrap(data: any): { rows: any; around: Record<string, any> } {
  if (!isObject(data)) return { rows: data, around: {} };
  const { datas, ...others } = data;
  const around = 'data' in data ? { ...data } : 'datas' in data ? others : {};
  const rows = 'data' in data ? data.data : 'datas' in data ? datas : data;
  return isObject(rows) && 'data' in rows ? { rows: rows.data, around: { ...around, ...rows } } : { rows, around };
}

/**
 * Reads the server's reply to a request. For a request with a page size `data` holds the rows and their totals. For any
 * other request `data` holds the rows, and the fields around them are copied to the result.
 */
export function readReply(reply: any, request: any, isForm = true): RequestResult {
  const result: RequestResult = { success: true, msg: '', data: '' };
  result.msg = words.map((name) => reply[name]).find(Boolean) || '';
  if (!isArray(reply) && isSilent(reply)) {
    Object.assign(result, { success: false, unanswered: true, msg: messageOf(result.msg) || '没有收到答复' });
  } else if (isNo(reply.success) || Number(reply.status) < 1) {
    Object.assign(result, { success: false, msg: messageOf(result.msg) });
  }
  result._s_ = reply;
  if (!('data' in reply)) {
    result.data = reply;
    return result;
  }
  result._data = reply.data;
  const data = dataOf(reply.data);
  const { rows, around } = unwrap(data);
  const size = getFloatValue(getVal(request, 'pageSize', true));
  if (size <= 0) return Object.assign(result, around, { data: rows || reply.data });

  const page = getFloatValue(getVal(request, 'pageIndex', true));
  // Some lists send their total only with the first page. Later requests then pass the known total along.
  const known = page > 1 && isForm ? getVal(request, 'total', '1') : undefined;
  const total = getFloatValue([known, data?.total, data?.data?.total, reply.total].find(isNumber));
  const { total: _, ...ofReply } = reply;
  result.data = {
    ...(isArray(data) ? ofReply : around),
    data: rows,
    PAGECOUNT: Math.ceil(total / size),
    PAGEINDEX: page,
    PAGESIZE: size,
    TOTAL: total,
  };
  return result;
}
