import { setTimeout as wait } from 'node:timers/promises';
import { type Ask, Refusal } from '../../server/service';
import type { Payment } from '../tables/selling';
import { pay } from './payments';

// Wallet top-ups and stored-value cards are paid without a bill.

export function startDirectPayment({ db, store, text, number }: Ask): Payment {
  if (!store) throw new Refusal('只能在店铺收款');
  if (number('amount_in') <= 0) throw new Refusal('收款金额必须大于0');
  const id = db.newId();
  const payment: Payment = {
    id,
    billId: id,
    storeId: store.id,
    payType: text('pay_type'),
    amount: number('amount_in'),
    state: 'waiting',
  };
  db.payments.push(payment);
  return payment;
}

export const paymentRow = ({ id, state }: Payment) => ({ bill_id: id, transaction_id: state === 'paid' ? `4200${id}` : '' });

/** Takes the money with the customer's payment code. If the customer has to type a password, this waits for it. */
export async function payAtOnce(payment: Payment, code: string) {
  try {
    pay(payment, code);
  } catch (error) {
    if (payment.state !== 'paying') throw error;
    await wait(Math.max(0, (payment.confirmedAt ?? 0) - Date.now()));
    payment.state = 'paid';
  }
  return paymentRow(payment);
}
