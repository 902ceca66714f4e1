import { answer } from '../../runtime/callbacks';
import { format } from '../../runtime/dates';
import type { ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';
import { rowsOf } from '../../runtime/reading';
import { isStoreUser } from '../session/session';

type Callback<T> = ((value: T) => unknown) | null;

/** 0 a sale, 1 the later entry of a past sale, 2 a presale without stock. A page gets its mode as the parameter `makeup`. */
type CashierMode = '0' | '1' | '2' | 0 | 1 | 2;

/** The store for which the page works: the one that was chosen there, or else the user's own. */
export const pageStore = (): string => String(VekApi.data('department_id') || VekApi.getLoginUser().DEPARTID || '');

/** The ids of the open bills that this phone knows, by store and mode. */
const keptBills = (): Record<string, string> => VekApi.getJson(VekApi.storage('PosBillID'));

/**
 * The id of the open bill of the page's store. A known bill is returned without asking the server, unless `refresh` is
 * true. Only users of a store have an open bill; for others, and after a failure, the callback isn't called. The reason
 * of a failure goes to `failed`, by default as a toast.
 */
export async function getPosBillID(
  callback?: Callback<string>,
  refresh?: boolean,
  mode?: CashierMode | null,
  failed: (reason: string) => unknown = VekApiUI.showToast,
): Promise<string | undefined> {
  if (!isStoreUser()) return undefined;
  const makeup = String([mode, globalThis.device?.page.params.makeup].find((given) => !VekApi.isNullOrEmpty(given)) ?? '0');
  if (!['0', '1', '2'].includes(makeup)) {
    void VekApiUI.showToast('收银只支持正常零售、零售补录、无货预售');
    return undefined;
  }
  const store = pageStore();
  const known = refresh === true ? '' : VekApi.data('bill_id') || keptBills()[`${store}_${makeup}`];
  const id = known ? String(known) : await askForBill(store, makeup, failed);
  if (id) answer(callback, id);
  return id;
}

async function askForBill(depot_id: string, makeup: string, failed: (reason: string) => unknown): Promise<string | undefined> {
  const request = { depot_id, bill_type: 18, makeup, bill_setdate: format(new Date(), 'yyyy-MM-dd') };
  const { status, msg, obj } = await VekApi.invokeOld('B474', request);
  const isDone = String(status) === '1';
  const id = isDone && VekApi.getVal(VekApi.getJson(obj), 'V_BILL_ID', '1');
  if (!id) {
    failed((!isDone && msg) || '获取零售单号失败');
    return undefined;
  }
  VekApi.storage('PosBillID', JSON.stringify({ ...keptBills(), [`${depot_id}_${makeup}`]: id }));
  // The user may have changed to another store during the request.
  if (depot_id === pageStore()) VekApi.data('bill_id', String(id));
  return String(id);
}

/** The header of a bill. After a failure, which is shown to the user, the callback is called without a header. */
export async function getBillInfo(
  bill_id: string,
  callback?: ((bill?: ServerRecord) => unknown) | null,
  depot_id?: string,
): Promise<ServerRecord | undefined> {
  VekApiUI.loader.show();
  const { status, msg, obj } = await VekApi.invokeOld('B484', { bill_id, depot_id: depot_id || pageStore() });
  const bill = String(status) === '1' ? VekApi.getJson(obj) : undefined;
  if (!bill) await VekApiUI.showToast(msg || '获取零售单信息失败');
  answer(callback, bill);
  return bill;
}

type PayTypes = ((rows: ServerRecord[] | false, msg?: string) => unknown) | null;

/** The store's pay types. Their `SUMS` tell how much of the open bill is paid by each. */
const payTypesOf =
  (service: string, bill_makeup: 0 | 2) =>
  async (callback?: PayTypes, bill_type?: string | number): Promise<ServerRecord[] | false> => {
    const bill_id = await getPosBillID();
    if (!bill_id) return false;
    VekApiUI.loader.show();
    const depot_id = VekApi.getVal(globalThis.device?.page.params, 'department_id', true) || VekApi.getLoginUser().DEPARTID;
    const v1 = { bill_id, depot_id, terminal_type: 1, bill_type, bill_makeup };
    const result = await VekApi.invokeV3Java(`miraBillsCheckoutService.${service}`, { v1 });
    if (result.success) {
      const rows = rowsOf(result.data);
      answer(callback, rows);
      return rows;
    }
    const msg = result.msg || result.errMessage || '获取收款信息失败';
    if (callback) answer(callback, false, msg);
    else void VekApiUI.showToast(msg);
    return false;
  };

export const getPaymentType = payTypesOf('CheckOutCaclPayType', 0);
export const getPreSalePaymentType = payTypesOf('PresaleCaclPayType', 2);
