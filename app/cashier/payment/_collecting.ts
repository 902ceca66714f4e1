import { definePage, type RequestResult, VekApi, VekApiUI, withVerdict } from 'core';
import { depot_id } from '../_sale';
import { amount, payinfo, payments } from './_facts';
import { closeLink, findOutdated, isLinkOut, link } from './_link';
import { alone, isBusy } from './_lock';
import { askToCheck, isPaid, show, submission, wait } from './_submission';

const betweenQuestions = 2000;
/** How long the answer to a customer's code is waited for before the server is asked how the payment stands. */
const patience = 30_000;

/** Counts the attempts to get the money: what comes of an earlier one matters only if it brings money. */
let attempt = 0;
/** A pay request went unanswered: the server may still carry it out, even after its cancel. */
let mayComeLate = false;

/** Money from the customer's phone. */
export const collecting = definePage({
  /** `onUnpaid` takes the place of the scan, where the customer has another way to pay. */
  async collect(onUnpaid?: () => unknown) {
    show('asking');
    await collecting.watch(++attempt, onUnpaid ?? (() => (amount > 0 ? show('ready') : collecting.doPay(''))));
  },

  /** 0 unpaid, 1 paying, 2 paid; undefined when nobody could say. */
  async checkBillPayStatus(): Promise<0 | 1 | 2 | undefined> {
    const { status, isKnown } = await VekApi.Pos.checkPayExceptionStatus(payinfo.BILL_ID);
    return isKnown ? status : undefined;
  },

  onPayStatus_1: () => show('paying'),
  onPayStatus_2: () => submission.onPaySuccess(),

  async doOpenScall() {
    let outdated: string | undefined;
    // Asked while the code is scanned, so that no customer waits for it.
    void findOutdated().then((found) => (outdated = found));
    const code = amount > 0 ? await collecting.openLocationScaner() : '';
    if (outdated) show('outdated', outdated);
    else if (code !== undefined) await collecting.doPay(code);
  },

  async openLocationScaner(): Promise<string | undefined> {
    const scan = await device.scanner.scan();
    if (scan.ok) return scan.code;
    if (!scan.cancelled) void VekApiUI.showToast(scan.error);
    return undefined;
  },

  /** The answer comes when the customer has confirmed, however long that takes. */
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

  /** Undefined when the code is not sent, because the customer has paid in another way or is doing so. */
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
    // Money counts whenever it comes. So does the reason why there is none.
    void paying.then((result) => void (result.success ? submission.onPaySuccess() : (late.msg = result.msg)));
    return Promise.race([paying, wait(patience).then(() => late)]);
  },

  /** Before the customer tries another way, this one must not bring money any more. False while it may. */
  async withdraw(reason: string): Promise<boolean> {
    if (isBusy) return false;
    const failure = await alone(collecting.cancelPayment);
    if (failure === '') show('refused', reason);
    else if (failure)
      show('uncancelled', [reason, `还没能取消（${failure}），请先不要让顾客再次付款`].filter(Boolean).join('。'));
    return !failure;
  },

  /**
   * Asks how the payment stands until somebody can say: without an answer the customer may have paid, unless the server
   * itself has refused his code. Money that is there all the same may be another customer's. `onUnpaid` answers false to
   * have the asking go on.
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
      await wait(betweenQuestions);
    }
  },

  /** Answers why the payment could not be cancelled: "" when it is, undefined when the money has come after all. */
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
      // The clerk believes the payment gone, and might ask the customer for it once more.
      const msg = '检查到此订单已支付成功,单据已经控制不允许做任何修改,只允许结账。请点击继续结账完成收银操作';
      void VekApiUI.alertPop({ title: '付款成功', showHead: true, msg, sureText: '继续结账' });
    }),
});
