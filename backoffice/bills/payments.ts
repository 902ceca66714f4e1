import type { Bill, Payment } from '../data/selling';
import { Refusal, type Ask } from '../service';

/** Paid by a code that is scanned or a link that is opened. */
export const isScanned = (payType: string) => /^(FUYOU)?(WXPAY|ALIPAY?)$|^JDPAY$|^SQB/.test(payType);

/** The latest mobile payment of the bill or payment that a call names. */
export function lastPayment({ db, text }: Ask): Payment | undefined {
  const id = text('p0670_id', 'bill_id');
  return db.payments.filter((payment) => payment.id === id || payment.billId === id).at(-1);
}

/** Begins the mobile payment of a bill, or goes on with the one that was begun. */
export function startPayment(ask: Ask, bill: Bill): Payment {
  const known = lastPayment(ask);
  if (known) return known;
  const { payType, amount } = bill.payments.find((part) => isScanned(part.payType)) ?? { payType: '', amount: 0 };
  const payment: Payment = { id: ask.db.newId(), billId: bill.id, storeId: bill.storeId, payType, amount, state: 'waiting' };
  ask.db.payments.push(payment);
  return payment;
}

/** Takes the money with the code that the customer shows. Where nothing is to be collected there is none. */
export function pay(payment: Payment, code: string): void {
  if (payment.amount > 0 && !/^\d{16,24}$/.test(code)) throw new Refusal('付款码无效，请让顾客重新出示');
  payment.state = 'paid';
}
