/*
 * Reads a store's record and derives from it what the cashier pages need: the channel id for stock
 * queries, and the buttons to show or hide. `getChannelID` builds on `getDepotInfo` and tells a
 * failed lookup from a store without a channel. Each function also takes its callback as the first
 * argument, and then works with the default store.
 */
import { answer } from '../../runtime/callbacks';
import { invokeOld, invokeV3Java } from '../../runtime/forms';
import { getFloatValue } from '../../runtime/numbers';
import { extend, getJson, getVal } from '../../runtime/records';
import type { ServerRecord } from '../../runtime/types';
import { isArray, isFunction } from '../../runtime/values';
import { error } from '../../ui/dialogs';
import { type Callback, lacking, storeOf } from './answers';

/** The store's record; null after a failure, which is shown. */
export async function getDepotInfo(
  depot_id?: string | Callback<ServerRecord>,
  callback?: Callback<any>,
  fail?: Callback<string>,
): Promise<ServerRecord | null> {
  // The arguments move up by one here, so the second function given is the one called on failure.
  if (isFunction(depot_id)) return getDepotInfo(undefined, depot_id, callback);
  const v1 = { depot_id: storeOf(depot_id) };
  const result = await invokeV3Java('miraBillsService.archives.QueryDepotInfoServiceService', { v1 });
  if (!result.success) {
    const text = result.error || result.msg || '获取店铺信息失败';
    error(text, result);
    answer(fail, text);
    return null;
  }
  // The answer may be a list or a single record. An empty one becomes {}, so that null means only
  // a failure.
  const store = (isArray(result.data) ? result.data[0] : result.data) ?? {};
  answer(callback, store);
  return store;
}

/** The id under which the store's stock over all channels is found; 0 when the store has none, "" after a failure. */
export async function getChannelID(
  depot_id?: string | Callback<number | ''>,
  callback?: Callback<number | ''>,
): Promise<number | ''> {
  if (isFunction(depot_id)) return getChannelID(undefined, depot_id);
  const store = await getDepotInfo(depot_id as string);
  const id = store === null ? '' : getFloatValue(getVal(store, 'channel_id', true));
  answer(callback, id);
  return id;
}

/**
 * The visible and the hidden buttons of the store's cashier page. `type`: "0" for sales, "1" for the later entry of
 * past sales.
 */
export async function getCashier(
  record?: ServerRecord | ((shown: any, hidden?: ServerRecord[]) => unknown) | null,
  callback?: ((shown: any, hidden?: ServerRecord[]) => unknown) | null,
): Promise<{ shown: ServerRecord[]; hidden: ServerRecord[] }> {
  if (isFunction(record)) return getCashier({}, record);
  const request: ServerRecord = extend({ department_id: storeOf() }, record);
  const refusal = lacking(request, { department_id: '参数department_id不能为空' });
  // The callback gets the refusal in place of the shown buttons and no second value, while the
  // promise still gives two empty lists.
  if (refusal) {
    answer(callback, refusal);
    return { shown: [], hidden: [] };
  }
  const rows = getJson((await invokeOld('BBZB', request, null, false)).obj);
  // The type picks the field that is read: "1" reads `FUNCTION_MAKEUP_CLOSE`. With any other type
  // than these two, both lists stay empty.
  const field = { '0': 'FUNCTION_CLOSE', '1': 'FUNCTION_MAKEUP_CLOSE' }[String(request.type)];
  const switched: ServerRecord[] = field && isArray(rows) ? rows : [];
  // Despite the field's name, 0 hides a button and 1 shows it.
  const isShown = (row: ServerRecord) => getFloatValue(getVal(row, field!, '1')) !== 0;
  const shown = switched.filter(isShown);
  const hidden = switched.filter((row) => !isShown(row));
  answer(callback, shown, hidden);
  return { shown, hidden };
}
