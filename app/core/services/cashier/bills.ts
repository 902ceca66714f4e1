import { answer } from '../../runtime/callbacks';
import { invoke, invokeOld, invokeV3Java } from '../../runtime/forms';
import { extend, getJson } from '../../runtime/records';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { isArray, isFunction } from '../../runtime/values';
import { loader } from '../../ui/loader';
import { showToast } from '../../ui/toast';
import { getPosBillID } from './openBill';
import { type Callback, fromLegacy, isDone, lacking, storeOf, tell, type Told } from './answers';

const callLock = (method: string, v1: object) => invokeV3Java(`miraBillsCheckoutService.${method}`, { v1 });

/** Locks or releases a bill. After a success the callback is called; a failure is shown to the user. */
async function lock(
  method: string,
  v1: object,
  failure: string,
  callback?: Callback<true>,
  unanswered?: () => unknown,
): Promise<boolean> {
  const result = await callLock(method, v1);
  if (result.unanswered === true) await unanswered?.();
  if (result.success) answer(callback, true);
  else void showToast(result.unanswered ? '没有收到答复，请重试' : result.msg || failure);
  return result.success;
}

async function sendComplete(
  record: ServerRecord,
  fields: Record<string, string>,
  call: () => Promise<RequestResult>,
  callback?: Callback<RequestResult>,
): Promise<RequestResult> {
  const result = lacking(record, fields) ?? (await call());
  answer(callback, result);
  return result;
}

/** Releases a bill that `openPos` locked. */
export const cancelPos = (bill_id: string, callback?: Callback<true>, depot_id?: string): Promise<boolean> =>
  lock('CheckOutCancel', { bill_id, depot_id: storeOf(depot_id) }, '取消收银失败', callback);

/**
 * Locks a bill for checkout. If no answer comes, the bill may be locked, and colleagues would wait for it in vain, so
 * it is released. The release is awaited, as a late one would undo the next lock.
 */
export function openPos(bill_id: string, callback?: Callback<true>, depot_id?: string): Promise<boolean> {
  const bill = { bill_id, depot_id: storeOf(depot_id) };
  const release = () => callLock('CheckOutCancel', bill);
  return lock('CheckOutUpdateLock', { ...bill, bill_lock: 1 }, '锁定收银失败', callback, release);
}

/**
 * Asks whether a bill still exists, by default the page's open one; the answer is its id. If there is no bill to ask
 * about, the callback isn't called.
 */
export function isOrderExit(bill_id?: string | null, callback?: Told<string>, depot_id?: string): Promise<RequestResult<string>>;
export function isOrderExit(callback: Told<string>, depot_id?: string): Promise<RequestResult<string>>;
export async function isOrderExit(
  given?: string | Told<string>,
  callback?: any,
  depot_id?: string,
): Promise<RequestResult<string>> {
  if (isFunction(given)) return isOrderExit(null, given, callback);
  const bill_id = given || (await getPosBillID());
  if (!bill_id) return { success: false, msg: '', data: '' };
  loader.show();
  const legacy = await invokeOld('BBJ7', { bill_id, depot_id: storeOf(depot_id) });
  return tell(fromLegacy(legacy, bill_id), '验证单据是否存在失败', callback);
}

/** The bill's lines; null after a failure. The reason goes to `fail`, or is shown to the user. */
export async function getBillSkus(
  bill_id: string,
  callback?: Callback<ServerRecord[]>,
  fail?: Callback<string>,
  depot_id?: string,
): Promise<ServerRecord[] | null> {
  loader.show();
  const legacy = await invokeOld('B475', { bill_id, depot_id: storeOf(depot_id) });
  if (!isDone(legacy)) {
    const text = legacy.msg || '获取收银货品列表失败';
    if (fail) answer(fail, text);
    else void showToast(text);
    return null;
  }
  const lines = legacy.obj ?? {};
  answer(callback, lines);
  return lines;
}

/**
 * The server's checks of a bill; needs `bill_id` and `depot_id`. `checktype`: 0 before the cashier submits, 1 before
 * the back office does, 2 before the cashier calculates.
 */
export function CheckOutCheckInfo(record: ServerRecord, callback?: Callback<RequestResult>): Promise<RequestResult> {
  const v1 = extend({ bill_id: '', depot_id: '', checktype: '' }, record);
  return sendComplete(
    v1,
    { bill_id: '参数bill_id不能为空', depot_id: '参数depot_id不能为空' },
    () => invokeV3Java('miraBillsCheckoutService.CheckOutCheckInfo', { v1 }),
    callback,
  );
}

/** Records who served the customer of a bill. Needs `bill_id`, `user_id` and `department_id`. */
export const saveFcUserOrder = (record: ServerRecord, callback?: Callback<RequestResult>): Promise<RequestResult> =>
  sendComplete(
    record,
    { bill_id: '单据编号不能为空', user_id: '用户编号不能为空', department_id: '店铺id不能为空' },
    () => invoke('MiraBrelService.drp.background.common.SaveDetailPreService', record),
    callback,
  );

/** A member's record. A failure isn't shown: the callback gets false and the reason. */
export async function getVipInfoByVipId(vip_id: string, callback?: Told<ServerRecord>): Promise<RequestResult<ServerRecord>> {
  const legacy = await invokeOld('B9W3', { vip_id });
  const member = getJson(legacy.obj);
  return tell(fromLegacy(legacy, isArray(member) ? member[0] : member), '获取VIP信息失败', callback ?? null);
}
