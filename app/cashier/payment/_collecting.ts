import { definePage, VekApi, VekApiUI } from 'core';
import { depot_id } from '../_sale';
import { amount, payinfo } from './_facts';
import { closeLink } from './_later';
import { showState } from './_states';
import { submission, wait } from './_submission';

const payment = 'Dorv_Payment.dll/Dorv_Payment';

/** Counts the attempts to get the money: what comes of an earlier one matters only if it brings money. */
let attempt = 0;

/** Money from the customer's phone. */
export const collecting = definePage({
  async collect() {
    showState('asking');
    await collecting.watch(++attempt, () => (amount > 0 ? showState('ready') : collecting.doPay('')));
  },

  async doOpenScall() {
    if (amount <= 0) return collecting.doPay('');
    const scan = await device.scanner.scan();
    if (scan.ok) await collecting.doPay(scan.code);
    else if (!scan.cancelled) void VekApiUI.showToast(scan.error);
  },

  async doPay(auth_code: string) {
    const own = ++attempt;
    showState('paying');
    const request = { depot_code: depot_id, auth_code, bill_id: payinfo.BILL_ID, system_type: 19 };
    const { success, msg, unanswered } = await VekApi.invoke(`${payment}/Q71_Input_Pay`, request);
    if (success && !unanswered) return submission.onPaySuccess();
    const reason = unanswered || msg === 'ORDERPAYING' ? '没有收到付款' : msg;
    await collecting.watch(own, async () => {
      // Before the customer tries another way, this one must not bring money any more.
      if ((await collecting.cancelPayment()) !== undefined) showState('refused', reason);
    });
  },

  /** Asks how the payment stands until somebody can say. Without an answer the customer may have paid. */
  async watch(own: number, onUnpaid: () => unknown) {
    for (let isWaiting = true; isWaiting; ) {
      const { status, isKnown } = await VekApi.Pos.checkPayExceptionStatus(payinfo.BILL_ID);
      if (status === 2) return submission.onPaySuccess();
      if (own !== attempt) return;
      isWaiting = !isKnown || status === 1;
      if (!isWaiting) return onUnpaid();
      showState(isKnown ? 'paying' : 'unknown');
      await wait(2000);
    }
  },

  /** Answers why the payment could not be cancelled: "" when it is, undefined when the money has come after all. */
  async cancelPayment(): Promise<string | undefined> {
    const failure = await closeLink();
    if (failure !== '') return failure;
    const { success, msg } = await VekApi.Pos.cancelWZF(payinfo.BILL_CODE, null, depot_id);
    if (success) attempt++;
    if (!/扣款成功|已支付成功，请继续结账/.test(msg)) return msg;
    void submission.onPaySuccess();
    return undefined;
  },

  async onCancelPay() {
    VekApiUI.loader.show();
    const failure = await collecting.cancelPayment();
    if (failure === '') showState('ready');
    if (failure !== undefined) void VekApiUI.showToast(failure || '取消支付成功');
  },
});
