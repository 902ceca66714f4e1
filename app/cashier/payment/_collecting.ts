import { definePage, type RequestResult, VekApi, VekApiUI } from 'core';
import { depot_id } from '../_sale';
import { amount, payinfo } from './_facts';
import { closeLink } from './_later';
import { showState } from './_states';
import { isPaid, submission, wait } from './_submission';

const payment = 'Dorv_Payment.dll/Dorv_Payment';
const betweenQuestions = 2000;

/** Counts the attempts to get the money: what comes of an earlier one matters only if it brings money. */
let attempt = 0;

/** Once the money is there, no late answer may tell another story. */
const show: typeof showState = (...state) => void (isPaid || showState(...state));

/** Money from the customer's phone. */
export const collecting = definePage({
  async collect() {
    show('asking');
    await collecting.watch(++attempt, () => (amount > 0 ? show('ready') : collecting.doPay('')));
  },

  /** 0 unpaid, 1 paying, 2 paid; undefined when nobody could say. */
  async checkBillPayStatus(): Promise<0 | 1 | 2 | undefined> {
    const { status, isKnown } = await VekApi.Pos.checkPayExceptionStatus(payinfo.BILL_ID);
    return isKnown ? status : undefined;
  },

  onPayStatus_1: () => show('paying'),
  onPayStatus_2: () => submission.onPaySuccess(),

  async doOpenScall() {
    const code = amount > 0 ? await collecting.openLocationScaner() : '';
    if (code !== undefined) await collecting.doPay(code);
  },

  async openLocationScaner(): Promise<string | undefined> {
    const scan = await device.scanner.scan();
    if (scan.ok) return scan.code;
    if (!scan.cancelled) void VekApiUI.showToast(scan.error);
    return undefined;
  },

  /** The answer comes when the customer has confirmed, however long that takes. */
  doMobilePay: (auth_code: string): Promise<RequestResult> =>
    VekApi.invoke(`${payment}/Q71_Input_Pay`, {
      depot_code: depot_id,
      auth_code,
      bill_id: payinfo.BILL_ID,
      timeout: 0,
      system_type: 19,
    }),

  async doPay(code: string) {
    const own = ++attempt;
    collecting.onPayStatus_1();
    // An answer that never comes must not keep a paid customer waiting.
    const asking = setInterval(async () => {
      if (!isPaid && (await collecting.checkBillPayStatus()) === 2) await collecting.onPayStatus_2();
    }, 2 * betweenQuestions);
    const { success, msg, unanswered } = await collecting.doMobilePay(code);
    clearInterval(asking);
    if (success && !unanswered) return submission.onPaySuccess();
    await collecting.watch(own, async () => {
      // Before the customer tries another way, this one must not bring money any more.
      await collecting.cancelPayment();
      show('refused', msg === 'ORDERPAYING' ? '顾客没有确认付款' : msg);
    });
  },

  /** Asks how the payment stands until somebody can say. Without an answer the customer may have paid. */
  async watch(own: number, onUnpaid: () => unknown) {
    while (!isPaid) {
      const status = await collecting.checkBillPayStatus();
      if (status === 2) return collecting.onPayStatus_2();
      if (own !== attempt) return;
      if (status === 0) return onUnpaid();
      if (status === 1) collecting.onPayStatus_1();
      else show('unknown');
      await wait(betweenQuestions);
    }
  },

  /** Answers why the payment could not be cancelled: "" when it is, undefined when the money has come after all. */
  async cancelPayment(): Promise<string | undefined> {
    const failure = await closeLink();
    if (failure !== '') return failure;
    const { success, msg, unanswered } = await VekApi.Pos.cancelWZF(payinfo.BILL_CODE, null, depot_id);
    if (/扣款成功|已支付成功，请继续结账/.test(msg)) void submission.onPaySuccess();
    if (isPaid) return undefined;
    if (!success || unanswered) return msg || '取消支付失败';
    attempt++;
    return '';
  },

  async onCancelPay() {
    VekApiUI.loader.show();
    const failure = await collecting.cancelPayment();
    if (failure === '') show('ready');
    if (failure !== undefined) return void VekApiUI.showToast(failure || '取消支付成功');
    // The clerk believes the payment gone, and might ask the customer for it once more.
    const msg = '检查到此订单已支付成功,单据已经控制不允许做任何修改,只允许结账。请点击继续结账完成收银操作';
    await VekApiUI.alertPop({ title: '付款成功', showHead: true, msg, sureText: '继续结账' });
  },
});
