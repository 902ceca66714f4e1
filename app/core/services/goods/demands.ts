import $ from 'jquery';
import { answer } from '../../runtime/callbacks';
import type { RequestResult } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { reasonOf, tellFailure } from '../../ui/toast';
import { VekApiUI } from '../../ui/VekApiUI';

/** A SKU that a store orders or wants to return. */
interface DemandRow {
  clothing_id: string;
  num: number;
}

/** "2": the store wants to return goods. Anything else is an order for more goods. */
type DemandKind = string | number;
const titleOf = (kind?: DemandKind) => (String(kind) === '2' ? '退货申请' : '补货申请');

function send(wanted: DemandRow[] | string, kind?: DemandKind): Promise<RequestResult> {
  VekApiUI.loader.show();
  return VekApi.invoke('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_DemandReturn', {
    department_id: VekApi.getLoginUser().DEPARTID,
    op_data: VekApi.isArray(wanted) ? JSON.stringify(wanted) : (wanted ?? ''),
    op_type: String(kind) === '2' ? '2' : '1',
  });
}

/** Sends a store's request for more goods, or for a return. Without a callback a failure is shown to the user. */
export async function addDemandReturn(
  rows: DemandRow[] | string | (() => DemandRow[] | string),
  kind?: DemandKind,
  callback?: ((isSaved: boolean, msg?: string) => unknown) | null,
): Promise<boolean> {
  const result = await send(typeof rows === 'function' ? rows() : rows, kind);
  const failure = reasonOf(result, `保存${titleOf(kind)}失败`);
  if (result.success) answer(callback, true);
  else if (callback) answer(callback, false, failure);
  else void VekApiUI.showToast(failure);
  return result.success;
}

type OnApplied = ((this: Element, isSaved: boolean) => unknown) | null;

/**
 * Sends a request with the quantities that the user typed into a stock table. `element` is the table's button, `items`
 * selects the cells of the sizes. Without a callback the row of the goods shows the sum.
 */
export async function onSkuApply(element: Element, kind: DemandKind, items: string, callback?: OnApplied): Promise<void> {
  const sizes = $(element).closest('.stocks').find(items).filter('[clothing_id]').toArray();
  const rows = sizes.map((size) => {
    const field = $(size).find('.sku-num');
    return { clothing_id: size.getAttribute('clothing_id')!, num: VekApi.getFloatValue(field.val() || field.text()) };
  });
  if (!rows.length) return;
  const result = await send(rows, kind);
  const isSaved = result.success;
  const outcome = `保存${titleOf(kind)}${isSaved ? '成功' : '失败'}`;
  const reason = isSaved ? '' : result.msg;
  await (result.unanswered ? tellFailure(result, outcome) : VekApiUI.showToast(reason ? `${outcome}:${reason}` : outcome));
  if (callback) answer(callback.bind(element), isSaved);
  else if (isSaved)
    $(element)
      .closest('.style-list-item')
      .find('.apply-num span')
      .text(rows.reduce((sum, { num }) => sum + num, 0));
}

/** Asks for a promotion of a style colour. */
export async function onSaleApply(stycolver_id: string, callback?: (() => unknown) | null): Promise<boolean> {
  if (!stycolver_id) {
    void VekApiUI.showToast('编号不能为空');
    return false;
  }
  VekApiUI.loader.show();
  const { DEPARTID: depot_id, USERID: user_id } = VekApi.getLoginUser();
  const result = await VekApi.invoke('com.kelo.app.service.sale.AddSalesApplyService', {
    depot_id,
    stycolver_id,
    user_id,
  });
  if (!result.success) {
    void tellFailure(result, '促销申请失败');
    return false;
  }
  await VekApiUI.showToast('促销申请成功', 1000);
  answer(callback);
  return true;
}
