import { answer } from '../../runtime/callbacks';
import { invoke } from '../../runtime/forms';
import type { RequestResult } from '../../runtime/types';
import { loader } from '../../ui/loader';
import { give, type Given, storeOf, tell, type Told, withVerdict } from './answers';

/** Starts a payment by QR code. `p0670_id` is the id of the payment record. */
export async function getQrPayCode(p0670_id: string, callback?: Given<any>): Promise<RequestResult> {
  loader.show();
  return give(await invoke('Vek.Q71.API/Q71_Mobile_QRCODE_PreCreate', { p0670_id }), callback);
}

/** Asks whether a payment by QR code was made. */
export async function checkQrPay(p0670_id: string, callback?: Given<any>): Promise<RequestResult> {
  loader.show();
  return give(await invoke('Vek.Q71.API/Q71_Mobile_QRCODE_Pay', { p0670_id }), callback);
}

/** Cancels a pending mobile payment. */
export async function cancelWZF(bill_id: string, callback?: Told<never>, depot_id?: string): Promise<RequestResult> {
  const store = storeOf(depot_id);
  const method = 'Dorv_Payment.dll/Dorv_Payment/Q71_Input_CancelPay';
  return tell(withVerdict(await invoke(method, { bill_id, depot_id: store, depot_code: store })), '取消支付失败', callback);
}

/**
 * The state of an unfinished payment: 2 paid, 1 paying, 0 waiting. The second value is false when the state is unknown.
 * The customer may then be paying at this moment, so don't cancel the payment.
 */
export async function checkPayExceptionStatus(
  p0670_id: string,
  callback?: ((status: 0 | 1 | 2, isKnown: boolean) => unknown) | null,
  system_type: string | number = 19,
): Promise<{ status: 0 | 1 | 2; isKnown: boolean }> {
  const method = 'Dorv_Payment.dll/Dorv_Payment/Q71_Input_ExceptionRepay';
  const { success, msg } = withVerdict(await invoke(method, { system_type, p0670_id }));
  const status = success ? 2 : msg === 'ORDERPAYING' ? 1 : 0;
  const isKnown = status > 0 || msg === 'ACQ.TRADE_NOT_EXIST' || msg === 'ORDERNOTEXIST';
  answer(callback, status, isKnown);
  return { status, isKnown };
}
