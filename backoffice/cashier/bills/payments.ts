import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Bill, Payment } from '../tables/selling';
import { Refusal, type Ask } from '../../server/service';
import { checkDeductions } from './deductions';
import { checkMeans, lackOfMeans } from './fromMember';
import { holdBill, openBill } from './open';
import { findShortage } from './shipping';
import { uncovered } from './split';

/** Pay types for which a code is scanned or a link is opened. */
export const isScanned = (payType: string) => /^(FUYOU)?(WXPAY|ALIPAY?)$|^JDPAY$|^SQB/.test(payType);

/** The latest mobile payment of the bill or payment that a call names. */
export function lastPayment({ db, text }: Ask): Payment | undefined {
  const id = text('p0670_id', 'bill_id');
  const payment = db.payments.filter((one) => one.id === id || one.billId === id).at(-1);
  if (payment?.state === 'paying' && payment.confirmedAt && payment.confirmedAt <= Date.now()) payment.state = 'paid';
  return payment;
}

/** The payment of a bill that goes by mobile. */
export const scannedPart = (bill: Bill) => bill.payments.find(({ payType }) => isScanned(payType)) ?? { payType: '', amount: 0 };

/** Starts the mobile payment of a bill, or continues the one that was started. */
export function startPayment(ask: Ask): Payment {
  let payment = lastPayment(ask);
  if (!payment) {
    const { id: billId, storeId } = openBill(ask);
    payment = { id: ask.db.newId(), billId, storeId, payType: '', amount: 0, state: 'waiting' };
    ask.db.payments.push(payment);
  }
  const bill = byId(ask.db.bills, payment.billId);
  // This is an order that was settled long ago and whose money is collected again. Its amount stays.
  if (bill?.state !== 'open') return payment;
  holdBill(ask, bill);
  if (payment.state !== 'waiting') return payment;
  // A bill can't be submitted when its payments don't cover it, so no money is taken for it.
  if (uncovered(ask.db, bill)) throw new Refusal('单据金额已变化，请返回重新结算');
  checkMeans(ask.db, bill);
  checkDeductions(ask.db, bill);
  const skuId = findShortage(ask.db, bill);
  if (skuId) throw new Refusal(`${skuId}已售完，请返回购物车修改`);
  return Object.assign(payment, scannedPart(bill));
}

/** Whether the bill could still be submitted with the amount for which its payment was started. */
export function fitsBill(db: Database, { billId, amount }: Payment): boolean {
  const bill = byId(db.bills, billId);
  return bill?.state === 'open' && !uncovered(db, bill) && !lackOfMeans(db, bill) && scannedPart(bill).amount === amount;
}

/** What happens to payment codes with these last digits. All other codes pay at once. */
const outcomes: Record<string, (payment: Payment) => void> = {
  '0001': () => {
    throw new Refusal('余额不足，请顾客换一种付款方式');
  },
  // The customer has to type a password.
  '0002': (payment) => void Object.assign(payment, { state: 'paying', confirmedAt: Date.now() + 8000 }),
};

/** Takes the money with the payment code that the customer shows. When there is nothing to collect, no code is needed. */
export function pay(payment: Payment, code: string): void {
  // This code has paid nothing, so the call must not report success.
  if (payment.state === 'paid') throw new Refusal('订单已支付');
  if (payment.state === 'waiting') {
    if (payment.amount > 0 && !/^\d{16,24}$/.test(code)) throw new Refusal('付款码无效，请让顾客重新出示');
    const outcome = outcomes[code.slice(-4)];
    if (outcome) outcome(payment);
    else payment.state = 'paid';
  }
  if (payment.state === 'paying') throw new Refusal('ORDERPAYING');
}
