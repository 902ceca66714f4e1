import { Dates, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, figure, recordOf, request } from 'kit';
import { codeState, keptBills } from '../../members/shared/payCode/keptBills';
import { collectByCode, type Paid, paidOf } from '../../members/shared/payCode/opener';

export const procedures = 'Dorv_Payment.dll/Dorv_Payment';

/** The parameters that every way of paying needs. */
export const orderOf = (payinfos: ServerRecord) => ({
  amount_in: payinfos.ICCARD_AMOUNT,
  iccard_id: payinfos.ICCARD_ID,
  pay_type: payinfos.PAY_TYPE,
  depot_id: payinfos.DEPARTMENT_ID,
});

/** A QR code that was shown for a card. The customer may still pay it after the clerk has left the page. */
interface ShownCode {
  bill_id: string;
  pay_type: string;
  iccard_id: string;
  amount: string;
  shownAt: string;
}

const shownCodes = keptBills<ShownCode>('shownCardCodes', ({ bill_id }) => bill_id);

export const checkQrCode = (bill_id: string, pay_type: string) =>
  request(`${procedures}/Q71_App_Check_IccardPay`, { bill_id, pay_type });

/** Keeps a QR code on the phone, as the customer can pay it from now on. */
export const handOutQrCode = ({ ICCARD_ID, ICCARD_AMOUNT, PAY_TYPE }: ServerRecord, bill_id: string) =>
  shownCodes.keep({
    bill_id,
    pay_type: String(PAY_TYPE),
    iccard_id: String(ICCARD_ID),
    amount: String(ICCARD_AMOUNT),
    shownAt: Dates.format(new Date(), 'yyyy-MM-dd HH:mm:ss'),
  });

/** Asks the clerk what a late payment was for. Answers true when it pays for the present sale. */
async function isForThisSale({ bill_id, iccard_id, amount }: ShownCode, mayBe: boolean): Promise<boolean> {
  const msg = `储值卡${iccard_id}已有一笔${figure(amount)}元的付款，支付单号：${bill_id}`;
  const [sureText, cancelText] = mayBe ? ['用于本次购卡', '已另行处理'] : ['已另行处理', '稍后处理'];
  const isSure = await VekApiUI.confirmPop({ msg, sureText, cancelText, mustAnswer: true });
  if (isSure === !mayBe) shownCodes.drop(bill_id);
  return mayBe && isSure === true;
}

/**
 * Looks for a payment that came after the clerk had left the page. Answers false when that is uncertain and the clerk wants
 * to wait.
 */
async function findLatePayment({ ICCARD_ID, ICCARD_AMOUNT }: ServerRecord): Promise<Paid | false | undefined> {
  const codes = shownCodes.read();
  const replies = await covered(Promise.all(codes.map(({ bill_id, pay_type }) => checkQrCode(bill_id, pay_type))));
  for (const [at, code] of codes.entries()) {
    const { bill_id, iccard_id, amount, shownAt } = code;
    const { success, data } = replies[at]!;
    const state = codeState(replies[at]!, shownAt);
    const isCard = iccard_id === String(ICCARD_ID);
    if (state === 'over') shownCodes.drop(bill_id);
    else if (state === 'paid') {
      if (await isForThisSale(code, isCard && amount === String(ICCARD_AMOUNT))) return paidOf({ bill_id, ...recordOf(data) });
    } else if (isCard && !success) {
      const msg = '无法查询上次的二维码是否已付款，请先与顾客核对。';
      if (!(await VekApiUI.confirmPop({ msg, sureText: '顾客未付款' }))) return false;
    }
  }
  return undefined;
}

/** Takes the customer's money for one card, unless the customer pays in the app. Undefined when nothing was paid. */
export async function doCZKPay(purchase: ServerRecord, callback?: (paid: Paid) => unknown): Promise<Paid | undefined> {
  const field = (name: string) => VekApi.getVal(purchase, name, '1');
  if (String(field('is_app_pay')) === '1') return undefined;
  const ICCARD_ID = field('CARDBEG');
  const payinfos = {
    ICCARD_ID,
    ICCARD_NAME: field('ICCARD_NAME'),
    ICCARD_NUMS: field('ICCARD_NUMS') || 1,
    ICCARD_AMOUNT: field('ICCARD_AMOUNT'),
    ICCARD_PSUMS: field('ICCARD_AMOUNT'),
    PAY_TYPE: field('PAY_TYPE'),
    DEPARTMENT_ID: field('DEPARTMENT_ID'),
  };
  const page = { window: 'iccard_pay_code', content: 'html/kqf/card_pay_code', eventName: `iccard_pay_code_${ICCARD_ID}` };
  // A late payment is looked for first: otherwise the customer would pay twice.
  const paid = (await findLatePayment(payinfos)) ?? (await collectByCode(page, payinfos));
  if (!paid) return undefined;
  shownCodes.drop(paid.bill_id);
  callback?.(paid);
  return paid;
}
