import { api } from './api';
import { answer } from './callbacks';
import { invoke, invokeOld, invokeV3Java } from './forms';
import { getFloatValue } from './numbers';
import { getJson, getVal } from './records';
import type { RequestResult, ServerRecord } from './types';
import { showLoader, toast, ui } from './ui';
import { isArray, isFunction } from './values';

type Callback<T> = ((value: T) => unknown) | null;
/** Gets true and the answer, or false and why it failed. */
type Told<T = any> = ((success: boolean, value?: T | string) => unknown) | null;
/** Gets the answer, or false and why it failed. */
type Given<T> = ((value: T | false, msg?: string) => unknown) | null;

/** The store that is given, or else the user's own. */
const storeOf = (depot_id?: string | number | null) => String(depot_id || api.getLoginUser().DEPARTID || '');
const isDone = ({ status }: { status: unknown }) => String(status) === '1';

function tell(result: RequestResult, failure: string, callback?: Told): RequestResult {
  result.msg ||= result.success ? '' : failure;
  if (result.success) answer(callback, true, result.data);
  else if (callback === undefined) void toast(result.msg);
  else answer(callback, false, result.msg);
  return result;
}

function give<T>(result: RequestResult<T>, callback?: Given<T>): RequestResult<T> {
  if (result.success) answer(callback, result.data);
  else answer(callback, false, result.msg);
  return result;
}

/** A result made of the answer to an old method code. */
const fromLegacy = (legacy: { status: unknown; msg: string }, data: unknown): RequestResult =>
  ({ success: isDone(legacy), msg: legacy.msg, data });

/** Locks or releases a bill. Success is called back; a failure is shown. */
async function lock(method: string, v1: object, failure: string, callback?: Callback<true>): Promise<boolean> {
  const { success, msg } = await invokeV3Java(`miraBillsCheckoutService.${method}`, { v1 });
  if (success) answer(callback, true);
  else void toast(msg || failure);
  return success;
}

// ---------------------------------------------------------------------------------------------------------------------

interface Stock {
  /** Available in the store. */
  ava_nums?: any;
  ava_nums_txt?: string;
  /** In the store. */
  nums?: any;
  nums_txt?: string;
  /** Over all channels. */
  organ_nums?: any;
  organ_nums_txt?: string;
}

/** The server's rows. `getStock` finds what is said of one SKU. */
export type StockList = ServerRecord[] & { getStock(sku: string): Stock | undefined; sum?: any };

function stockList(rows: unknown, read: (row: ServerRecord) => Stock): StockList {
  const list = isArray(rows) ? rows : [];
  const bySku = new Map(list.map((row) => [String(getVal(row, 'clothing_id', true)), read(row)]));
  return Object.assign(list, { getStock: (sku: string) => (sku ? bySku.get(String(sku)) : undefined) });
}

const storeStock = (ava_nums: any, nums: any): Stock => ({ ava_nums, ava_nums_txt: '可配库存', nums, nums_txt: '目前库存' });
const channelStock = (organ_nums: any): Stock => ({ organ_nums, organ_nums_txt: '全渠道库存' });

/** The SKU ids as one text; empty when there are none. */
function joined(skus: unknown): string {
  if (typeof skus === 'string') return skus;
  return isArray(skus) ? skus.filter((sku) => sku && typeof sku === 'string').join() : '';
}

/** One row is wanted for each SKU, however many there are. */
const stockQuery = (skus: string, key: string, value: unknown) => ({
  v1: {
    pageSize: Math.max(100, skus.split(',').length),
    pageNumber: 1,
    filterFields: [{ key, value }],
    inFields: [{ key: 'clothing_idin', value: skus }],
  },
});

// ---------------------------------------------------------------------------------------------------------------------

const checkStock = (call: Promise<RequestResult>, callback?: Told) =>
  call.then((result) => {
    result.msg = result.errMessage || result.msg;
    return tell(result, '检查库存失败', callback ?? null);
  });

/** Answers that the record lacks one of these fields, or nothing when it has them all. */
function lacking(record: ServerRecord, fields: Record<string, string>): RequestResult | undefined {
  const missing = Object.keys(fields).find((field) => !record[field]);
  return missing ? { success: false, msg: fields[missing]!, data: undefined } : undefined;
}

async function sendComplete(record: ServerRecord, fields: Record<string, string>, call: () => Promise<RequestResult>, callback?: Callback<RequestResult>) {
  const result = lacking(record, fields) ?? (await call());
  answer(callback, result);
  return result;
}

/**
 * The server's side of the mobile cashier. Where a store id may be left out, the user's own store is meant. Calls that
 * show a failure themselves when they have no callback leave that to you when it is `null`.
 */
export const Pos = {
  /** Releases a bill that `openPos` locked. */
  cancelPos: (bill_id: string, callback?: Callback<true>, depot_id?: string): Promise<boolean> =>
    lock('CheckOutCancel', { bill_id, depot_id: storeOf(depot_id) }, '取消收银失败', callback),

  /** Locks a bill for checkout. */
  openPos: (bill_id: string, callback?: Callback<true>, depot_id?: string): Promise<boolean> =>
    lock('CheckOutUpdateLock', { bill_id, depot_id: storeOf(depot_id), bill_lock: 1 }, '锁定收银失败', callback),

  /** Cancels a pending mobile payment. */
  async cancelWZF(bill_id: string, callback?: Told<never>, depot_id?: string): Promise<RequestResult> {
    const store = storeOf(depot_id);
    const method = 'Dorv_Payment.dll/Dorv_Payment/Q71_Input_CancelPay';
    return tell(await invoke(method, { bill_id, depot_id: store, depot_code: store }), '取消支付失败', callback);
  },

  /** Whether the bill is still there; the answer is its id. */
  async isOrderExit(bill_id: string, callback?: Told<string>, depot_id?: string): Promise<RequestResult<string>> {
    void showLoader();
    const legacy = await invokeOld('BBJ7', { bill_id, depot_id: storeOf(depot_id) });
    return tell(fromLegacy(legacy, bill_id), '验证单据是否存在失败', callback);
  },

  /** The store's record; null after a failure, which is shown. */
  async getDepotInfo(
    depot_id?: string | Callback<ServerRecord>,
    callback?: Callback<any>,
    fail?: Callback<string>,
  ): Promise<ServerRecord | null> {
    if (isFunction(depot_id)) return Pos.getDepotInfo(undefined, depot_id, callback);
    const v1 = { depot_id: storeOf(depot_id) };
    const result = await invokeV3Java('miraBillsService.archives.QueryDepotInfoServiceService', { v1 });
    if (!result.success) {
      const text = result.error || result.msg || '获取店铺信息失败';
      (await ui()).error(text, result);
      answer(fail, text);
      return null;
    }
    const store = isArray(result.data) ? result.data[0] : result.data;
    answer(callback, store);
    return store;
  },

  /** The store's id for stock over all channels: 0 when it has none, an empty text after a failure. */
  async getChannelID(depot_id?: string | Callback<number | ''>, callback?: Callback<number | ''>): Promise<number | ''> {
    if (isFunction(depot_id)) return Pos.getChannelID(undefined, depot_id);
    const store = await Pos.getDepotInfo(depot_id as string);
    const id = store ? getFloatValue(getVal(store, 'channel_id', true)) : '';
    answer(callback, id);
    return id;
  },

  /** The bill's lines; null after a failure, which `fail` is told or which is shown. */
  async getBillSkus(
    bill_id: string,
    callback?: Callback<ServerRecord[]>,
    fail?: Callback<string>,
    depot_id?: string,
  ): Promise<ServerRecord[] | null> {
    void showLoader();
    const legacy = await invokeOld('B475', { bill_id, depot_id: storeOf(depot_id) });
    if (!isDone(legacy)) {
      const text = legacy.msg || '获取收银货品列表失败';
      if (fail) answer(fail, text);
      else void toast(text);
      return null;
    }
    const lines = legacy.obj ?? {};
    answer(callback, lines);
    return lines;
  },

  /** Stock of SKUs in a store: a list of ids, or a text that joins them with ",". Undefined without any id. */
  async getStocks(skus: string | string[], callback?: Callback<StockList>, depot_id?: string): Promise<StockList | undefined> {
    const ids = joined(skus);
    if (!ids) return undefined;
    const query = stockQuery(ids, 'depot_id', storeOf(depot_id));
    const result = await invokeV3Java('miraStockService.Depot.QueryStock.SKU', query);
    if (!result.success) {
      (await ui()).error(result.error || result.msg || '查询商品库存失败', result);
      return undefined;
    }
    const list = stockList(result.data?.v1, (row) => storeStock(getVal(row, 'ava_nums', true), getVal(row, 'nums', true)));
    answer(callback, list);
    return list;
  },

  /** Stock of SKUs over all channels, with the totals in `sum`; an empty list after a failure. */
  async getChannelStocks(
    skus: string | string[],
    callback?: Callback<StockList>,
    channel_id?: string | number,
  ): Promise<StockList | undefined> {
    const ids = joined(skus);
    if (!ids) return undefined;
    const read = (row: ServerRecord) => channelStock(getVal(row, 'nums', true));
    const organ = channel_id || (await Pos.getChannelID());
    let list = stockList([], read);
    if (organ) {
      const result = await invokeV3Java('miraStockService.Organ.QueryStock.SKU', stockQuery(ids, 'organ_id', String(organ)));
      if (result.success) list = Object.assign(stockList(result.data?.v1, read), { sum: result.data?.summary });
      else (await ui()).error(result);
    }
    answer(callback, list);
    return list;
  },

  /** Stock of all lines of a bill. */
  async getBillStocks(
    bill_id: string,
    depot_id?: string | Given<StockList>,
    callback?: Given<StockList>,
  ): Promise<RequestResult<StockList>> {
    if (isFunction(depot_id)) return Pos.getBillStocks(bill_id, undefined, depot_id);
    void showLoader();
    const method = 'Vek.Mira.API.dll/Vek.Mira.API/Mira_OutPut_CheckOutSubStockInfo';
    const result = await invoke(method, { department_id: storeOf(depot_id), bill_id });
    if (result.success) {
      result.data = stockList(result.data, (row) => ({
        ...storeStock(getVal(row, 'DEPOT_STOCKAVANUMS', true), getVal(row, 'DEPOT_STOCKNUMS', true)),
        ...channelStock(getVal(row, 'ORGAN_STOCKNUMS', true)),
      }));
    }
    return give(result, callback);
  },

  /** The older form of `checkOutStockJava`. */
  checkOutStock(bill_id: string, callback?: Told, department_id?: string): Promise<RequestResult> {
    const method = 'Vek.Mira.API.dll/Vek.Mira.API/Mira_Check_CheckOutStock';
    return checkStock(invoke(method, { department_id: storeOf(department_id), bill_id }), callback);
  },

  /** Checks the bill's stock before checkout. `ISOAGAN_SEND` 1 or 2 in the answer asks for delivery data. */
  checkOutStockJava(bill_id: string, callback?: Told, department_id?: string, bill_vip_id = ''): Promise<RequestResult> {
    const v1 = { depot_id: storeOf(department_id), bill_id, bill_vip_id };
    return checkStock(invokeV3Java('miraBillsCheckoutService.CheckOutStock', { v1 }), callback);
  },

  /** Starts a payment by QR code; the id is that of the payment record. */
  async getQrPayCode(p0670_id: string, callback?: Given<any>): Promise<RequestResult> {
    void showLoader();
    return give(await invoke('Vek.Q71.API/Q71_Mobile_QRCODE_PreCreate', { p0670_id }), callback);
  },

  /** Asks whether that payment was made. */
  async checkQrPay(p0670_id: string, callback?: Given<any>): Promise<RequestResult> {
    void showLoader();
    return give(await invoke('Vek.Q71.API/Q71_Mobile_QRCODE_Pay', { p0670_id }), callback);
  },

  /** Notes the user who served the customer of a bill: needs `bill_id`, `user_id` and `department_id`. */
  saveFcUserOrder: (record: ServerRecord, callback?: Callback<RequestResult>): Promise<RequestResult> =>
    sendComplete(
      record,
      { bill_id: '单据编号不能为空', user_id: '用户编号不能为空', department_id: '店铺id不能为空' },
      () => invoke('MiraBrelService.drp.background.common.SaveDetailPreService', record),
      callback,
    ),

  /** A member's record. A failure is not shown: the callback gets false and why. */
  async getVipInfoByVipId(vip_id: string, callback?: Told<ServerRecord>): Promise<RequestResult<ServerRecord>> {
    const legacy = await invokeOld('B9W3', { vip_id });
    const member = getJson(legacy.obj);
    return tell(fromLegacy(legacy, isArray(member) ? member[0] : member), '获取VIP信息失败', callback ?? null);
  },

  /**
   * The server's checks of a bill; needs `bill_id` and `depot_id`. `checktype`: 0 before the cashier submits, 1 before
   * the back office does, 2 before the cashier calculates.
   */
  CheckOutCheckInfo(record: ServerRecord, callback?: Callback<RequestResult>): Promise<RequestResult> {
    const v1 = { bill_id: '', depot_id: '', checktype: '', ...record };
    return sendComplete(
      v1,
      { bill_id: '参数bill_id不能为空', depot_id: '参数depot_id不能为空' },
      () => invokeV3Java('miraBillsCheckoutService.CheckOutCheckInfo', { v1 }),
      callback,
    );
  },

  /** The buttons of the store's cashier that show and those that are hidden. `type`: "0" cashier, "1" make-up entry. */
  async getCashier(
    record?: ServerRecord | ((shown: any, hidden?: ServerRecord[]) => unknown) | null,
    callback?: ((shown: any, hidden?: ServerRecord[]) => unknown) | null,
  ): Promise<{ shown: ServerRecord[]; hidden: ServerRecord[] }> {
    if (isFunction(record)) return Pos.getCashier({}, record);
    const request: ServerRecord = { department_id: storeOf(), ...record };
    const refusal = lacking(request, { department_id: '参数department_id不能为空' });
    if (refusal) {
      answer(callback, refusal);
      return { shown: [], hidden: [] };
    }
    const rows = getJson((await invokeOld('BBZB', request)).obj);
    const field = { '0': 'FUNCTION_CLOSE', '1': 'FUNCTION_MAKEUP_CLOSE' }[String(request.type)];
    const switched: ServerRecord[] = field && isArray(rows) ? rows : [];
    const isShown = (row: ServerRecord) => getFloatValue(getVal(row, field!, '1')) !== 0;
    const shown = switched.filter(isShown);
    const hidden = switched.filter((row) => !isShown(row));
    answer(callback, shown, hidden);
    return { shown, hidden };
  },

  /**
   * How an unfinished payment stands: 2 paid, 1 paying, 0 waiting. The second value is false when nobody could say: the
   * customer may be paying at this moment, so don't cancel the payment then.
   */
  async checkPayExceptionStatus(
    p0670_id: string,
    callback?: ((status: 0 | 1 | 2, isKnown: boolean) => unknown) | null,
    system_type: string | number = 19,
  ): Promise<{ status: 0 | 1 | 2; isKnown: boolean }> {
    const method = 'Dorv_Payment.dll/Dorv_Payment/Q71_Input_ExceptionRepay';
    const { success, msg, unanswered } = await invoke(method, { system_type, p0670_id });
    const status = success && !unanswered ? 2 : msg === 'ORDERPAYING' ? 1 : 0;
    const isKnown = status > 0 || msg === 'ACQ.TRADE_NOT_EXIST' || msg === 'ORDERNOTEXIST';
    answer(callback, status, isKnown);
    return { status, isKnown };
  },
};
