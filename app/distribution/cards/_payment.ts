/*
 * Turns a purchase record into the parameters of the pay-code window, waits there for the result,
 * and hands a payment to the callback. A purchase flagged for payment in the app returns before a
 * window opens, and the callback is not called then.
 */
import { type ServerRecord, VekApi } from 'core';
import { collectByCode, type Paid } from '../../members/shared/payCode/opener';

/** Takes the customer's money for one card, unless the customer pays in the app. */
export async function doCZKPay(purchase: ServerRecord, callback?: (paid: Paid) => unknown): Promise<void> {
  const field = (name: string) => VekApi.getVal(purchase, name, '1');
  if (String(field('is_app_pay')) === '1') return;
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
  // The event name ends in the card number, so windows for different cards answer under different
  // names.
  const page = { window: 'iccard_pay_code', content: 'html/kqf/card_pay_code', eventName: `iccard_pay_code_${ICCARD_ID}` };
  const paid = await collectByCode(page, payinfos);
  if (paid) callback?.(paid);
}
