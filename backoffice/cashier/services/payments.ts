import { isColleagues, noteInterest } from '../bills/open';
import { lastPayment, pay, startPayment } from '../bills/payments';
import { byId } from '../../server/lookup';
import { Refusal, service, type Takes } from '../../server/service';
import { keysOf } from '../whose';

/** These services succeed once the customer has paid. */
for (const [name, takes] of Object.entries<Takes>({
  'Dorv_Payment.dll/Dorv_Payment/Q71_Input_ExceptionRepay': { form: 'invoke', ...keysOf('system_type p0670_id depot_code?') },
  'Vek.Q71.API/Q71_Mobile_QRCODE_Pay': { form: 'invoke', ...keysOf('p0670_id') },
})) {
  service(name, takes, (ask) => {
    noteInterest(ask, byId(ask.db.bills, ask.text('p0670_id')));
    const state = lastPayment(ask)?.state;
    if (state !== 'paid') throw new Refusal(state === 'paying' ? 'ORDERPAYING' : 'ORDERNOTEXIST');
  });
}

/** A code for the customer to scan, instead of showing a payment code. */
service('Vek.Q71.API/Q71_Mobile_QRCODE_PreCreate', { form: 'invoke', ...keysOf('p0670_id') }, (ask) => ({
  QrCode: `${ask.origin}/shop/pay?id=${startPayment(ask).id}`,
}));

service(
  'Dorv_Payment.dll/Dorv_Payment/Q71_Input_Pay',
  { form: 'invoke', ...keysOf('depot_code auth_code bill_id system_type') },
  (ask) => pay(startPayment(ask), ask.text('auth_code')),
);

service(
  'Dorv_Payment.dll/Dorv_Payment/Q71_Input_CancelPay',
  { form: 'invoke', ...keysOf('bill_id depot_id depot_code') },
  (ask) => {
    const payment = lastPayment(ask);
    const bill = byId(ask.db.bills, payment?.billId ?? '');
    if (isColleagues(ask, bill)) return;
    if (payment?.state === 'paid') throw new Refusal('扣款成功，已支付成功，请继续结账');
    // The money of an order that is settled already is still owed, so its payment stays open.
    if (payment && bill?.state === 'settled') payment.state = 'waiting';
    else ask.db.payments = ask.db.payments.filter((other) => other !== payment);
  },
);
