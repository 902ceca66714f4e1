import { payAtOnce, paymentRow, startDirectPayment } from '../../../cashier/bills/directPayments';
import type { Payment } from '../../../cashier/tables/selling';
import { round } from '../../../reports/figures';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { memberOf } from '../../detail/member';
import { changeWallet } from '../ledger';

const procedures = 'Dorv_Payment.dll/Dorv_Payment';
const order = 'vip_id depot_id pay_type amount_in detail_id';

const ofScheme = { detail_id: 'anybody: all stores have the same schemes' } as const;

/** How much the wallet gets for the paid money, by the fixed amount or the tier that the call names. */
function creditFor({ db, text, number }: Ask): number {
  const [id, paid] = [text('detail_id'), number('amount_in')];
  if (paid <= 0) throw new Refusal('充值金额必须大于0');
  if (id === '-1') return paid;
  for (const { amounts, tiers } of db.topUpSchemes) {
    const [fixed, tier] = [byId(amounts, id), byId(tiers, id)];
    if (fixed?.price === paid) return fixed.credited;
    if (tier && tier.above < paid && paid <= tier.upTo) return round(paid * (1 + tier.percent / 100));
  }
  throw new Refusal('充值金额与充值方案不符，请重新选择');
}

function startTopUp(ask: Ask): Payment {
  const topUp = { memberId: memberOf(ask).id, credited: creditFor(ask) };
  const payment = startDirectPayment(ask);
  ask.db.topUps.push({ id: payment.id, ...topUp });
  return payment;
}

/** For money that the clerk has taken at the counter, so the payment counts as paid at once. */
service(
  `${procedures}/Q71_VipPursesummit`,
  { form: 'invoke', keys: `${order} charge_sum reward_sum remark charge_remark`, whose: ofScheme },
  (ask) => paymentRow(Object.assign(startTopUp(ask), { state: 'paid' })),
);

service(
  `${procedures}/Q71_Input_VipPursePay`,
  { form: 'invoke', keys: `${order} auth_code charge_sum reward_sum charge_remark`, whose: ofScheme },
  (ask) => payAtOnce(startTopUp(ask), ask.text('auth_code')),
);

service(`${procedures}/Q71_VipPursePayCode`, { form: 'invoke', keys: order, whose: ofScheme }, (ask) => {
  const { id } = startTopUp(ask);
  return { bill_id: id, code_url: `${ask.origin}/shop/pay/wallet/${id}` };
});

service(`${procedures}/Q71_App_Check_VipPursePay`, { form: 'invoke', keys: 'bill_id pay_type' }, ({ db, text }) => {
  const payment = byId(db.payments, text('bill_id'));
  if (!payment) throw new Refusal('ORDERNOTEXIST');
  return paymentRow(payment);
});

/** Adds a paid top-up to the wallet, but only once: after a lost answer the phone may send the same call again. */
service(
  'miraBillsVipService.purse.UpdateVipPurseService',
  {
    form: 'invokeV3Java',
    keys: 'v1{ vip_id department_id type=0 change_amount remark charge_remark purse_date bill_id pay_sum reward_sum }',
  },
  ({ db, user, text, number }) => {
    const billId = text('bill_id');
    const [topUp, payment] = [byId(db.topUps, billId), byId(db.payments, billId)];
    if (topUp?.memberId !== text('vip_id') || payment?.state !== 'paid') throw new Refusal('尚未收到该笔充值的付款');
    if (db.walletRecords.some((record) => record.billId === billId)) return;
    const amount = number('change_amount');
    // The phone's amount may differ by a cent from rounding.
    if (number('pay_sum') !== payment.amount || Math.abs(amount - topUp.credited) > 0.011) {
      throw new Refusal('充值金额与付款金额不符');
    }
    changeWallet(db, {
      memberId: topUp.memberId,
      storeId: payment.storeId,
      type: '0',
      amount,
      billId,
      userId: user.id,
      remark: text('remark'),
      topUp: {
        paid: payment.amount,
        bonus: round(amount - payment.amount),
        payType: payment.payType,
        schemeName: text('charge_remark'),
      },
    });
  },
);
