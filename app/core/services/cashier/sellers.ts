import { answer } from '../../runtime/callbacks';
import type { RequestResult, ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { thisPage } from '../../ui/events';
import { escapeHtml } from '../../ui/html';
import { tellFailure } from '../../ui/toast';
import { VekApiUI } from '../../ui/VekApiUI';
import { rowsOf } from '../../runtime/reading';
import { getDepotInfo } from '../stores/stores';

type StoresCallback = ((stores: ServerRecord[] | false, result?: RequestResult) => unknown) | null;

/** The stores that may be recorded as the seller of this store's bills; false after a failure. */
export async function getSaleDepots(
  depot_id?: string | StoresCallback,
  callback?: StoresCallback,
): Promise<ServerRecord[] | false> {
  if (typeof depot_id === 'function') return getSaleDepots('', depot_id);
  const depotId = depot_id || VekApi.getLoginUser().DEPARTID;
  const path = `mira-service-bills/api/bills/checkout/paytype/depotgroup/query/depotsell/${depotId}`;
  const result = await VekApi.microservice(path, { method_type: 'POST', depotId });
  if (!result.success) {
    answer(callback, false, result);
    return false;
  }
  const stores = rowsOf(result.data);
  answer(callback, stores);
  return stores;
}

/** Records which store is the seller of a bill. After a success the callback is called; a failure is shown to the user. */
export async function updateBillSaleDepot(
  bill_id: string,
  s_department_id: string,
  depot_id: string,
  callback?: (() => unknown) | null,
): Promise<boolean> {
  const v1 = { bill_id, s_department_id, depot_id };
  const result = await VekApi.invokeV3Java('miraBillsCheckoutService.CheckOutUpdateSDepartmentId', { v1 });
  const { success, msg, unanswered } = result;
  if (success) answer(callback);
  else void tellFailure({ msg: `保存单据销售店铺失败：${msg}`, unanswered }, '');
  return success;
}

/**
 * Finds the store that is the seller of a bill: the one in the bill's header, or else the page's own. In the header the
 * field is empty or 0 if the own store was chosen, and missing if no store has been chosen yet. The callback gets the
 * store's record; without a callback the window's header shows the store's name.
 */
export async function setRightTopBillSaleDepotInfo(
  bill?: ServerRecord | null,
  callback?: ((store: ServerRecord) => unknown) | null,
): Promise<ServerRecord | undefined> {
  const own = VekApi.data('department_id') || globalThis.device?.page.params.depot_id;
  const named = bill ? VekApi.getVal(bill, 'S_DEPARTMENT_ID', '1') : '';
  const isChosen = named !== undefined && named !== null;
  const id = isChosen && Number(named) !== 0 ? named : own;
  const found = id && (await getDepotInfo(String(id)));
  if (!found) return undefined;
  const store = { ...found, DEPARTMENT_ID: id, IS_CHOSE: isChosen };
  VekApi._d_saleDepot = isChosen ? store : undefined;
  if (isChosen) VekApi._d_mustchooseSaleDepot = true;
  if (callback) answer(callback, store);
  else showInHeader(VekApi.getVal(store, 'DEPARTMENT_NAME', true));
  return store;
}

function showInHeader(name: string): void {
  if (!name) return;
  const markup = `<div class="rig-btn"><div class="rig-text"><span class="text-ov2">${escapeHtml(name)}</span></div></div>`;
  void VekApiUI.callFunction(thisPage().wName, '', 'setRightBtnHtml', markup);
}
