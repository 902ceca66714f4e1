// Takes the member's money for a top-up: by the code on a phone, or at the counter.
import { Dates, type RequestResult, type ServerRecord, VekApiUI, withVerdict } from 'core';
import { covered, figure, recordOf, request } from 'kit';
import { keptBills } from '../shared/payCode/keptBills';
import { collectByCode, type Paid, paidOf } from '../shared/payCode/opener';

const mobileTypes = ['SQBALIPAY', 'SQBWXPAY', 'WXPAY', 'ALIPAY'];

/** The parameters that every way of paying sends. */
export const orderOf = (payinfos: ServerRecord) => ({
  vip_id: payinfos.VIP_ID,
  depot_id: payinfos.DEPARTMENT_ID,
  pay_type: payinfos.PAY_TYPE,
  amount_in: payinfos.PSUMS,
  detail_id: payinfos.DETAIL_ID,
});

export const checkQrCode = (bill_id: string, pay_type: string) =>
  request('Dorv_Payment.dll/Dorv_Payment/Q71_App_Check_VipPursePay', { bill_id, pay_type });

/** Payments that wait for the server's answer, one for each member. The app may end before the answer comes. */
const unanswered = keptBills<{ vip_id: string; msg: string }>('askedTopUps', (one) => one.vip_id);

/** Sends a payment that takes the money at once. `unknown` is shown when nobody knows what became of the payment. */
export async function takeMoney(
  name: string,
  payinfos: ServerRecord,
  params: ServerRecord,
  unknown: string,
): Promise<RequestResult> {
  const { VIP_ID, PSUMS, CHARGE_SUM: charge_sum, REWARD_SUM: reward_sum, CHARGE_REMARK: charge_remark } = payinfos;
  unanswered.keep({
    vip_id: String(VIP_ID),
    msg: `${Dates.format(new Date(), 'MM-dd HH:mm')} 充值${figure(PSUMS)}元：${unknown}`,
  });
  const sent = { ...orderOf(payinfos), charge_sum, reward_sum, charge_remark, ...params };
  const reply = await request(`Dorv_Payment.dll/Dorv_Payment/${name}`, sent);
  unanswered.drop(String(VIP_ID));
  return reply;
}

/** Tells the clerk about a payment without an answer. Otherwise she would ask the member for the money again. */
export async function tellUnanswered(vip_id: string): Promise<void> {
  const payment = unanswered.read().find((one) => one.vip_id === vip_id);
  if (!payment) return;
  unanswered.drop(vip_id);
  await VekApiUI.alertPop({ msg: payment.msg, mustAnswer: true });
}

/** Records money that the clerk has taken at the counter. */
async function recordReceived(payinfos: ServerRecord): Promise<Paid | undefined> {
  const unknown = '没有收到答复：这笔收款可能已经登记，但钱包尚未到账。重新充值时请勿再向顾客收款。';
  const reply = withVerdict(await covered(takeMoney('Q71_VipPursesummit', payinfos, { remark: payinfos.REMARK }, unknown)));
  if (reply.success) return paidOf(recordOf(reply.data));
  if (reply.unanswered === true) await VekApiUI.alertPop({ msg: unknown, mustAnswer: true });
  else void VekApiUI.showToast(reply.unanswered ? `收款没有登记：${reply.msg}` : reply.msg || '操作失败请重试');
  return undefined;
}

/** Takes the money. Undefined unless the server has confirmed the payment. */
export async function doVipPursePay(payinfos: ServerRecord): Promise<Paid | undefined> {
  if (mobileTypes.includes(payinfos.PAY_TYPE)) {
    const eventName = `vip_purse_pay_code_${payinfos.VIP_ID}`;
    return collectByCode({ window: 'vip_purse_pay_code', content: 'html/vip/purse/pay_code', eventName }, payinfos);
  }
  return (await VekApiUI.confirmPop(`是否确定${payinfos.PAY_TYPE_NAME}已收款`)) ? recordReceived(payinfos) : undefined;
}
