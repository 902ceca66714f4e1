/*
 * Opens and closes the link through which a customer pays a bill. The link lives on the payment,
 * and its `tradeNo` is set only once Alipay's order has been made. Closing compares that number,
 * so it must be the one handed out last.
 */
import { byId } from '../../server/lookup';
import { Refusal, service } from '../../server/service';
import { isColleagues } from '../bills/open';
import { lastPayment, startPayment } from '../bills/payments';
import { keysOf } from '../whose';

const payments = 'Dorv_Payment.dll/Dorv_Payment/Q71_';

/** `op_type` 1 lets the customer pay the bill through a link; 3 makes Alipay's order for this payment. */
service(`${payments}Input_Wappay`, { form: 'invoke', ...keysOf('op_type bill_id depot_code') }, (ask) => {
  const payment = startPayment(ask);
  if (payment.state !== 'waiting') throw new Refusal(payment.state === 'paid' ? '订单已支付' : '顾客正在付款，请稍候');
  if (payment.amount <= 0) throw new Refusal('单据没有需要顾客支付的金额');
  // A repeated call keeps the link that is open already, with its opening time and trade number.
  payment.link ??= { openedAt: Date.now() };
  if (ask.text('op_type') !== '3') return undefined;
  const tradeNo = `AL${ask.db.newId()}`;
  // Each order replaces the link and its trade number, so a number handed out before no longer
  // matches.
  payment.link = { openedAt: Date.now(), tradeNo };
  return { QrCode: `${ask.origin}/shop/pay/alipay/${tradeNo}`, out_trade_no: tradeNo };
});

service(`${payments}Input_PreOrderClose`, { form: 'invoke', ...keysOf('bill_id depot_code scene out_trade_no') }, (ask) => {
  const payment = lastPayment(ask);
  const bill = byId(ask.db.bills, payment?.billId ?? '');
  if (isColleagues(ask, bill)) return;
  if (payment?.state === 'paid') throw new Refusal('订单已支付', 'PAYSUCCESS');
  // Closes only the link that the call names, so a late call for an older order leaves the newer
  // one open. A link without a trade number is matched by an empty `out_trade_no`.
  if (payment && (payment.link?.tradeNo ?? '') === ask.text('out_trade_no')) delete payment.link;
});
