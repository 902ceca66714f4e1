import { Brel, Dates, definePage, type RequestResult, VekApi, VekApiUI, withVerdict } from 'core';
import { isPresale, mode } from '../_mode';
import { bill_id as openBill, callByCode, callCheckout, depot_id } from '../_sale';
import { billType, forgetPayment, keepPayment, noteSubmission, payinfo } from './_facts';
import { showState } from './_states';

/** The page's own parameters don't name the bill of an order whose money is collected once more; `payinfo` always does. */
const bill_id = payinfo.BILL_CODE;

/** Whether the sale is made. The server also says so when a colleague was faster, or when an earlier answer was lost. */
const isDone = ({ success, msg }: RequestResult) => success || msg.includes('已经提交，不能操作');

export const wait = (milliseconds: number) => new Promise((resolve) => void setTimeout(resolve, milliseconds));

/** Whether the money is there. */
export let isPaid = false;
/** Whether the bill is being submitted: nobody knows yet whether the sale is made. */
export let isSubmitting = false;
/** Whether the sale is made. */
export let canCloseWin = false;

/** Shows how the payment stands. Once the money is there, late answers no longer change that. */
export const show: typeof showState = (...state) => void (isPaid || showState(...state));

let isToldToCheck = false;
/** Asks the clerk to check whose payment this is: when colleagues share a bill, it may be their customer's. She is asked once. */
export async function askToCheck(reason: string): Promise<void> {
  if (isToldToCheck) return;
  isToldToCheck = true;
  await VekApiUI.alertPop(`${reason}。\n请核对是不是这位顾客付的款。`);
}

/** Makes the bill a sale once the money is there. Steps without an answer are tried again. */
export const submission = definePage({
  async onPaySuccess() {
    if (isPaid) return;
    isPaid = true;
    document.body.classList.add('paid');
    device.windows.close('account');
    await submission.doOnPaySuccess();
  },

  async doOnPaySuccess() {
    if (isSubmitting || canCloseWin) return;
    isSubmitting = true;
    showState('submitting');
    const wasUnderWay = device.page.params.isSubmitting;
    noteSubmission(true);
    let result = await submission.trySubmission();
    // Another phone has submitted the bill. So the payment of which this phone has heard may be another customer's.
    const isAnothers = !wasUnderWay && bill_id === openBill && !result.success && isDone(result);
    while (!isDone(result) && result.unanswered) {
      showState('offline');
      // The payment is stored, so that a restart leads back here, however long the network stays away.
      keepPayment();
      await wait(3000);
      result = await submission.trySubmission();
    }
    if (isAnothers) void askToCheck('这张单据已经提交过');
    if (isDone(result)) await submission.finishSale();
    else {
      noteSubmission(false);
      showState('unsubmitted', `支付成功，但是零售单提交失败【${result.msg}】`);
    }
    isSubmitting = false;
  },

  async trySubmission(): Promise<RequestResult> {
    const marked = await submission.setBillAppPay();
    return marked.success || !marked.unanswered ? submission.submitOrder() : marked;
  },

  /** Tells the counter that this bill was paid in the app. If the server refuses that, the sale is made all the same. */
  async setBillAppPay(): Promise<RequestResult> {
    const result = await callCheckout('CheckOutUpdateIsAppPay', { bill_id, depot_id, is_app_pay: 1 });
    if (isDone(result) || result.unanswered) return result;
    const question = { msg: `支付成功，但是设置APP支付渠道失败【${result.msg}】`, cancelText: '继续结账', sureText: '重新设置' };
    return (await VekApiUI.confirmPop(question)) ? submission.setBillAppPay() : result;
  },

  async submitOrder(): Promise<RequestResult> {
    const { bill_type } = device.page.params;
    const request = { bill_id, depot_id, op_type: 1, change: 0, pay: payinfo.PSUMS, bill_type };
    if (isPresale) return withVerdict(await callCheckout(mode.services.submit, request));
    const noted = {
      ...request,
      device_id: device.facts.deviceId,
      _req_time_: Dates.format(new Date(), 'yyyy-MM-dd HH:mm:ss'),
      _req_type: 0,
    };
    const log = (state: string | number, error: string, _req_type: number) =>
      void Brel.common.addRequestLogService({
        service_code: `miraBillsCheckoutService.${mode.services.submit}`,
        service_sub_code: bill_id,
        state,
        error,
        req_data: JSON.stringify({ ...noted, _req_type }),
      });
    log(-1, '', 0);
    const result = withVerdict(await callCheckout(mode.services.submit, noted));
    log(result.success ? '1' : '0', result.msg, 1);
    return result;
  },

  /** Only needed in editions whose stores close their day with each sale. */
  async saveCashierRecord() {},

  async finishSale() {
    await submission.saveCashierRecord();
    canCloseWin = true;
    forgetPayment();
    void submission.smsManage();
    VekApiUI.sendEvent('onCreateOrder');
    VekApiUI.sendEvent('onOrderPaySuccess', bill_id);
    // After a restart there is no cart, which would tell the main window how many pieces it holds now.
    if (!device.windows.names().includes(mode.cartWindow)) VekApiUI.sendEvent('posNums', { num: 0 });
    showState('done');
    VekApi.fire('doOnPaySuccess');
  },

  /** Sends the customer a message. Nobody waits for the answer. */
  smsManage() {
    const { presale_type } = device.page.params;
    const isPickUp = billType === '23' && ['0', '1', ''].includes(String(presale_type));
    return callByCode(mode.services.notify, { bill_id, ...(isPresale ? { opr_type: isPickUp ? 1 : 0 } : {}) });
  },
});
