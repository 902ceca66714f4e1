import { definePage, type RequestResult, VekApi, VekApiUI, withVerdict } from 'core';
import { inTime } from 'kit';
import { depot_id } from '../_sale';
import { amount, payinfo, payments } from './_facts';
import { closeLink, findOutdated, isLinkOut, link } from './_link';
import { alone, isBusy } from './_steps';
import { askToCheck, isPaid, show, submission, wait } from './_submission';

/** The pause before the server is asked again how the payment stands. */
const pauseMilliseconds = 2000;
/** How long to wait for the answer to a customer's code, before the server is asked how the payment stands. */
const patienceMilliseconds = 30_000;

/** Counts the attempts to get the money. The result of an earlier attempt is ignored, unless it brings money. */
let attempt = 0;
/** Whether a pay request has got no answer: the server may still carry it out, even after its cancel. */
let mayComeLate = false;

/** Collects the money from the customer's phone. */
export const collecting = definePage({
  /**
   * Begins a payment that comes straight from the settlement. The clerk can scan at once, and only a payment that is paid or
   * under way stands in her way.
   */
  async begin() {
    const own = attempt;
    show(amount > 0 ? 'ready' : 'asking');
    const status = await collecting.checkBillPayStatus();
    if (own !== attempt) return;
    if (status) await collecting.collect();
    else if (amount <= 0) await collecting.doPay('');
  },

  /**
   * Asks how the payment stands, and offers the scan if nothing is paid. `onUnpaid` takes the scan's place if the customer has
   * another way to pay.
   */
  async collect(onUnpaid?: () => unknown) {
    show('asking');
    await collecting.watch(++attempt, onUnpaid ?? (() => (amount > 0 ? show('ready') : collecting.doPay(''))));
  },

  /** The state of the payment: 0 unpaid, 1 paying, 2 paid; undefined when it can't be found out. */
  async checkBillPayStatus(): Promise<0 | 1 | 2 | undefined> {
    const { status, isKnown } = await VekApi.Pos.checkPayExceptionStatus(payinfo.BILL_ID);
    return isKnown ? status : undefined;
  },

  onPayStatus_1: () => show('paying'),
  onPayStatus_2: () => submission.onPaySuccess(),

  async doOpenScall() {
    const own = attempt;
    let outdated: string | undefined;
    // The server is asked during the scan, so that no customer waits for its answer.
    void findOutdated().then((found) => (outdated = found));
    const code = amount > 0 ? await collecting.openLocationScaner() : '';
    // During the scan the page may have heard that the customer is paying in another way.
    if (own !== attempt) return;
    if (outdated) show('outdated', outdated);
    else if (code !== undefined) await collecting.doPay(code);
  },

  async openLocationScaner(): Promise<string | undefined> {
    const scan = await device.scanner.scan();
    if (scan.ok) return scan.code;
    if (!scan.cancelled) void VekApiUI.showToast(scan.error);
    return undefined;
  },

  /** Asks for the money. The answer comes when the customer has confirmed, however long that takes. */
  doMobilePay: async (auth_code: string): Promise<RequestResult> =>
    withVerdict(
      await VekApi.invoke(`${payments}Input_Pay`, {
        depot_code: depot_id,
        auth_code,
        bill_id: payinfo.BILL_ID,
        timeout: 0,
        system_type: 19,
      }),
    ),

  async doPay(code: string) {
    const result = await alone(() => collecting.sendCode(code));
    if (!result) return;
    if (result.success) return submission.onPaySuccess();
    mayComeLate ||= Boolean(result.unanswered);
    const refusal = result.unanswered || result.msg === 'ORDERPAYING' ? undefined : result.msg;
    const reason = () => (result.msg === 'ORDERPAYING' ? '顾客没有确认付款' : result.msg);
    await collecting.watch(attempt, () => collecting.withdraw(reason()), refusal);
  },

  /** Sends the customer's code. Undefined when it isn't sent, because he has paid in another way or is doing so. */
  async sendCode(code: string): Promise<RequestResult | undefined> {
    attempt++;
    show('sending');
    if ((mayComeLate || link) && (await collecting.checkBillPayStatus())) {
      void collecting.collect();
      return undefined;
    }
    if (isPaid) return undefined;
    const paying = collecting.doMobilePay(code);
    const late = { success: false, unanswered: true, msg: '一直没有收到付款结果', data: undefined };
    // A late answer still counts: either the customer has paid, or the clerk is told why not.
    void paying.then((result) => void (result.success ? submission.onPaySuccess() : (late.msg = result.msg)));
    return (await inTime(paying, patienceMilliseconds)) ?? late;
  },

  /** Cancels the payment before the customer tries another way, or he might pay twice. False while it may still bring money. */
  async withdraw(reason: string): Promise<boolean> {
    if (isBusy) return false;
    const failure = await alone(collecting.cancelPayment);
    if (failure === '') show('refused', reason);
    else if (failure)
      show('uncancelled', [reason, `还没能取消（${failure}），请先不要让顾客再次付款`].filter(Boolean).join('。'));
    return !failure;
  },

  /**
   * Asks the server how the payment stands until the answer is clear: after a lost answer the customer may have paid. If the
   * server has refused his code (`refusal`) and the bill is paid all the same, the money may be another customer's, so the clerk
   * is asked to check. While `onUnpaid` answers false, the asking goes on.
   */
  async watch(own: number, onUnpaid: () => unknown, refusal?: string) {
    while (!isPaid) {
      const status = await collecting.checkBillPayStatus();
      if (status === 2 && refusal !== undefined && own === attempt)
        await askToCheck(`单据已付款，但刚才的付款码被拒绝：${refusal}`);
      if (status === 2) return collecting.onPayStatus_2();
      if (own !== attempt) return;
      if (status === 1) collecting.onPayStatus_1();
      else if (status === undefined && refusal === undefined) show('unknown');
      else if ((await onUnpaid()) !== false) return;
      await wait(pauseMilliseconds);
    }
  },

  /** Cancels the payment. Answers why that failed: "" when it is cancelled, undefined when the customer has paid after all. */
  async cancelPayment(): Promise<string | undefined> {
    const failure = isLinkOut ? await closeLink() : '';
    if (isPaid) return undefined;
    if (failure) return failure;
    const { success, msg } = await VekApi.Pos.cancelWZF(payinfo.BILL_CODE, null, depot_id);
    if (/扣款成功|已支付成功，请继续结账/.test(msg)) void submission.onPaySuccess();
    if (isPaid) return undefined;
    if (!success) return msg;
    attempt++;
    return '';
  },

  onCancelPay: () =>
    alone(async () => {
      VekApiUI.loader.show();
      const failure = await collecting.cancelPayment();
      if (failure === '') show('ready');
      if (failure !== undefined) return void VekApiUI.showToast(failure || '取消支付成功');
      // The clerk thinks that the payment is cancelled, and might ask the customer to pay again.
      const msg = '检查到此订单已支付成功,单据已经控制不允许做任何修改,只允许结账。请点击继续结账完成收银操作';
      void VekApiUI.alertPop({ title: '付款成功', showHead: true, msg, sureText: '继续结账' });
    }),
});
