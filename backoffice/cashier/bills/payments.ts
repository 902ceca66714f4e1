import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Bill, Payment } from '../tables/selling';
import { Refusal, type Ask } from '../../server/service';
import { checkDeductions } from './deductions';
import { checkMeans, lackOfMeans } from './fromMember';
import { holdBill, openBill } from './open';
import { findShortage } from './shipping';
import { uncovered } from './split';

/** Paid by a code that is scanned or a link that is opened. */
export const isScanned = (payType: string) => /^(FUYOU)?(WXPAY|ALIPAY?)$|^JDPAY$|^SQB/.test(payType);

/** The latest mobile payment of the bill or payment that a call names. */
export function lastPayment({ db, text }: Ask): Payment | undefined {
  const id = text('p0670_id', 'bill_id');
  const payment = db.payments.filter((one) => one.id === id || one.billId === id).at(-1);
  if (payment?.state === 'paying' && payment.confirmedAt && payment.confirmedAt <= Date.now()) payment.state = 'paid';
  return payment;
}

/** The part of a bill that is paid by mobile. */
export const scannedPart = (bill: Bill) => bill.payments.find(({ payType }) => isScanned(payType)) ?? { payType: '', amount: 0 };

/** Begins the mobile payment of a bill, or goes on with the one that was begun. */
export function startPayment(ask: Ask): Payment {
  let payment = lastPayment(ask);
  if (!payment) {
    const { id: billId, storeId } = openBill(ask);
    payment = { id: ask.db.newId(), billId, storeId, payType: '', amount: 0, state: 'waiting' };
    ask.db.payments.push(payment);
  }
  const bill = byId(ask.db.bills, payment.billId);
  // An order whose money is collected once more was settled long ago, and keeps its amount.
  if (bill?.state !== 'open') return payment;
  holdBill(ask, bill);
  if (payment.state !== 'waiting') return payment;
  // Money that doesn't fit the bill could never be submitted.
  if (uncovered(ask.db, bill)) throw new Refusal('单据金额已变化，请返回重新结算');
  checkMeans(ask.db, bill);
  checkDeductions(ask.db, bill);
  const skuId = findShortage(ask.db, bill);
  if (skuId) throw new Refusal(`${skuId}已售完，请返回购物车修改`);
  return Object.assign(payment, scannedPart(bill));
}

/** Whether the bill could still be submitted with the amount with which its payment was begun. */
export function fitsBill(db: Database, { billId, amount }: Payment): boolean {
  const bill = byId(db.bills, billId);
  return bill?.state === 'open' && !uncovered(db, bill) && !lackOfMeans(db, bill) && scannedPart(bill).amount === amount;
}

/** What else can become of a payment code than money at once, by its last digits. */
const outcomes: Record<string, (payment: Payment) => void> = {
  '0001': () => {
    throw new Refusal('余额不足，请顾客换一种付款方式');
  },
  // The customer has to type a password.
  '0002': (payment) => void Object.assign(payment, { state: 'paying', confirmedAt: Date.now() + 8000 }),
};

/** Takes the money with the code that the customer shows. Where nothing is to be collected there is none. */
export function pay(payment: Payment, code: string): void {
  // Whoever shows this code has not paid.
  if (payment.state === 'paid') throw new Refusal('订单已支付');
  if (payment.state === 'waiting') {
    if (payment.amount > 0 && !/^\d{16,24}$/.test(code)) throw new Refusal('付款码无效，请让顾客重新出示');
    const outcome = outcomes[code.slice(-4)];
    if (outcome) outcome(payment);
    else payment.state = 'paid';
  }
  if (payment.state === 'paying') throw new Refusal('ORDERPAYING');
}
