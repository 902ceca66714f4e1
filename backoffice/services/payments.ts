/*
 * Checks and cancels mobile payments, both by the latest payment that `lastPayment` finds for the
 * given id.
 */
import { Refusal, service, type Ask } from '../service';

/** The latest mobile payment of the bill or payment that a call names. */
const lastPayment = ({ db, text }: Ask) => {
  const id = text('p0670_id', 'bill_id');
  // The last match counts as the latest, so `db.payments` must stay in the order of payment.
  return db.payments.filter((payment) => payment.id === id || payment.billId === id).at(-1);
};

service('Dorv_Payment.dll/Dorv_Payment/Q71_Input_ExceptionRepay', (ask) => {
  const state = lastPayment(ask)?.state;
  if (state !== 'paid') throw new Refusal(state === 'paying' ? 'ORDERPAYING' : 'ORDERNOTEXIST');
});

service('Dorv_Payment.dll/Dorv_Payment/Q71_Input_CancelPay', (ask) => {
  const payment = lastPayment(ask);
  if (payment?.state === 'paid') throw new Refusal('已支付成功，请继续结账');
  // Without a payment, this removes nothing and the call still succeeds.
  ask.db.payments = ask.db.payments.filter((other) => other !== payment);
});
