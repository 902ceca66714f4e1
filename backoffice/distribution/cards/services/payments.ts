/*
 * Takes payment for a value card being sold, either at once by the customer's code or through an
 * address to pay at. Both ways begin with startSale, which ties the payment to the card number by
 * giving the sale the payment's id. The check service later finds the payment by that id.
 */
import { payAtOnce, paymentRow, startDirectPayment } from '../../../cashier/bills/directPayments';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';

const procedures = 'Dorv_Payment.dll/Dorv_Payment';
const order = 'amount_in iccard_id pay_type depot_id';
const ofSale = { iccard_id: 'anybody: the card is sold only now', depot_id: 'sellingStore' } as const;

/** After a lost answer the clerk may try again, but a card must not be paid for twice. */
const isSold = ({ db }: Ask, number: string) =>
  byId(db.valueCards, number) !== undefined ||
  db.cardSales.some(({ id, cardId }) => cardId === number && byId(db.payments, id)!.state !== 'waiting');

/**
 * Both checks come before the payment starts, so a refused call leaves no payment behind. A sale
 * still waiting doesn't block a new try, which gets a payment of its own.
 */
function startSale(ask: Ask) {
  const cardId = ask.text('iccard_id');
  if (!cardId) throw new Refusal('储值卡号不能为空');
  if (isSold(ask, cardId)) throw new Refusal(`储值卡${cardId}已经付款`);
  const payment = startDirectPayment(ask);
  ask.db.cardSales.push({ id: payment.id, cardId });
  return payment;
}

service(`${procedures}/Q71_Input_IccardPay`, { form: 'invoke', keys: `${order} auth_code`, whose: ofSale }, (ask) =>
  payAtOnce(startSale(ask), ask.text('auth_code')),
);

service(`${procedures}/Q71_IccardPayCode`, { form: 'invoke', keys: order, whose: ofSale }, (ask) => {
  const { id } = startSale(ask);
  return { bill_id: id, code_url: `${ask.origin}/shop/pay/card/${id}` };
});

service(`${procedures}/Q71_App_Check_IccardPay`, { form: 'invoke', keys: 'bill_id pay_type' }, ({ db, text }) => {
  if (!['WXPAY', 'ALIPAY'].includes(text('pay_type'))) throw new Refusal('不支持查询该付款方式');
  // Goes through the card sales first, so that a payment for something else is not found here.
  const payment = byId(db.payments, byId(db.cardSales, text('bill_id'))?.id ?? '');
  if (!payment) throw new Refusal('ORDERNOTEXIST');
  return paymentRow(payment);
});
