import { answer } from '../../runtime/callbacks';
import { invoke, invokeV3Java } from '../../runtime/forms';
import { getVal } from '../../runtime/records';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { isArray, isFunction } from '../../runtime/values';
import { error } from '../../ui/dialogs';
import { loader } from '../../ui/loader';
import { type Callback, give, type Given, storeOf, tell, type Told } from './answers';
import { getChannelID } from './store';

interface Stock {
  /** The pieces in the store that can still be sold. */
  ava_nums?: any;
  ava_nums_txt?: string;
  /** All pieces in the store. */
  nums?: any;
  nums_txt?: string;
  /** The pieces over all channels. */
  organ_nums?: any;
  organ_nums_txt?: string;
}

/** The server's rows. `getStock` finds the stock of one SKU. */
type StockList = ServerRecord[] & { getStock(sku: string): Stock | undefined; sum?: any };

function stockList(rows: unknown, read: (row: ServerRecord) => Stock): StockList {
  const list = isArray(rows) ? rows : [];
  const bySku = new Map(list.map((row) => [String(getVal(row, 'clothing_id', true) ?? ''), read(row)]));
  return Object.assign(list, { getStock: (sku: string) => (sku ? bySku.get(String(sku)) : undefined) });
}

const storeStock = (ava_nums: any, nums: any): Stock => ({ ava_nums, ava_nums_txt: '可配库存', nums, nums_txt: '目前库存' });
const channelStock = (organ_nums: any): Stock => ({ organ_nums, organ_nums_txt: '全渠道库存' });

/** The SKU ids as one text, joined with ","; empty when there are none. */
function joined(skus: unknown): string {
  if (typeof skus === 'string') return skus;
  return isArray(skus) ? skus.filter((sku) => sku && typeof sku === 'string').join() : '';
}

/** The query for the stock of these SKUs. Its page must be large enough for one row for each SKU. */
const stockQuery = (skus: string, key: string, value: unknown) => ({
  v1: {
    pageSize: Math.max(100, skus.split(',').length),
    pageNumber: 1,
    filterFields: [{ key, value }],
    inFields: [{ key: 'clothing_idin', value: skus }],
  },
});

/** The stock of SKUs in a store. `skus` is a list of ids, or a text that joins them with ",". Undefined without any id. */
export async function getStocks(
  skus: string | string[],
  callback?: Callback<StockList>,
  depot_id?: string,
): Promise<StockList | undefined> {
  const ids = joined(skus);
  if (!ids) return undefined;
  const query = stockQuery(ids, 'depot_id', storeOf(depot_id));
  const result = await invokeV3Java('miraStockService.Depot.QueryStock.SKU', query);
  if (!result.success) {
    error(result.error || result.msg || '查询商品库存失败', result);
    return undefined;
  }
  const list = stockList(result.data?.v1, (row) => storeStock(getVal(row, 'ava_nums', true), getVal(row, 'nums', true)));
  answer(callback, list);
  return list;
}

/** Stock of SKUs over all channels, with the totals in `sum`; an empty list after a failure. */
export async function getChannelStocks(
  skus: string | string[],
  callback?: Callback<StockList>,
  channel_id?: string | number,
): Promise<StockList | undefined> {
  const ids = joined(skus);
  if (!ids) return undefined;
  const read = (row: ServerRecord) => channelStock(getVal(row, 'nums', true));
  const organ = channel_id || (await getChannelID());
  let list = stockList([], read);
  if (organ && organ !== '0') {
    const result = await invokeV3Java('miraStockService.Organ.QueryStock.SKU', stockQuery(ids, 'organ_id', String(organ)));
    if (result.success) list = Object.assign(stockList(result.data?.v1, read), { sum: result.data?.summary });
    else error(result);
  }
  answer(callback, list);
  return list;
}

/** The stock of the goods in all lines of a bill. */
export async function getBillStocks(
  bill_id: string,
  depot_id?: string | Given<StockList>,
  callback?: Given<StockList>,
): Promise<RequestResult<StockList>> {
  if (isFunction(depot_id)) return getBillStocks(bill_id, undefined, depot_id);
  loader.show();
  const method = 'Vek.Mira.API.dll/Vek.Mira.API/Mira_OutPut_CheckOutSubStockInfo';
  const result = await invoke(method, { department_id: storeOf(depot_id), bill_id });
  if (result.success) {
    result.data = stockList(result.data, (row) => ({
      ...storeStock(getVal(row, 'DEPOT_STOCKAVANUMS', true), getVal(row, 'DEPOT_STOCKNUMS', true)),
      ...channelStock(getVal(row, 'ORGAN_STOCKNUMS', true)),
    }));
  }
  return give(result, callback);
}

const checkStock = (call: Promise<RequestResult>, callback?: Told) =>
  call.then((result) => {
    result.msg = result.errMessage || result.msg;
    return tell(result, '检查库存失败', callback ?? null);
  });

/** The older form of `checkOutStockJava`. */
export function checkOutStock(bill_id: string, callback?: Told, department_id?: string): Promise<RequestResult> {
  const method = 'Vek.Mira.API.dll/Vek.Mira.API/Mira_Check_CheckOutStock';
  return checkStock(invoke(method, { department_id: storeOf(department_id), bill_id }), callback);
}

/** Checks the bill's stock before checkout. If `ISOAGAN_SEND` in the answer is 1 or 2, delivery data must be entered. */
export function checkOutStockJava(
  bill_id: string,
  callback?: Told,
  department_id?: string,
  bill_vip_id = '',
): Promise<RequestResult> {
  const v1 = { depot_id: storeOf(department_id), bill_id, bill_vip_id };
  return checkStock(invokeV3Java('miraBillsCheckoutService.CheckOutStock', { v1 }), callback);
}
