import { Brel, Dates, type RequestResult, type ServerRecord, VekApi, VekApiUI, withVerdict } from 'core';
import { covered, recordOf, request, rowsOf, save, text } from 'kit';
import { codeState, keptBills } from '../shared/payCode/kept';
import { collectByCode, type Paid, paidOf } from '../shared/payCode/opener';

export interface TopUp {
  scheme: string;
  /** The id of the fixed amount or of the bonus tier; "-1" for none. */
  detail_id: string;
  paid: number;
  credited: number;
  reason: string;
}

/** The texts of the sheet with the pay types. */
type Sheet = { title: string; msg: string };

const { vip_id, eventName } = device.page.params;
const mobileTypes = ['SQBALIPAY', 'SQBWXPAY', 'WXPAY', 'ALIPAY'];

/** True from the moment when the money is taken until it is in the wallet. */
let isUnderWay = false;

/** The member is offered the top-up schemes that the user's store has for her card type. */
export const schemeQuery = () => ({
  department_id: VekApi.getLoginUser().DEPARTID,
  viptype_id: device.page.params.viptype_id ?? '',
});

/** Takes the money. Undefined when no money was taken. */
async function doVipPursePay(payinfos: ServerRecord): Promise<Paid | undefined> {
  if (mobileTypes.includes(payinfos.PAY_TYPE)) {
    const page = { window: 'vip_purse_pay_code', content: 'html/vip/purse/pay_code', eventName: `vip_purse_pay_code_${vip_id}` };
    return collectByCode(page, payinfos);
  }
  return (await VekApiUI.confirmPop(`是否确定${payinfos.PAY_TYPE_NAME}已收款`)) ? recordReceived(payinfos) : undefined;
}

/** Records money that the clerk has taken at the counter. */
async function recordReceived(payinfos: ServerRecord): Promise<Paid | undefined> {
  const unknown = '没有收到答复：这笔收款可能已经登记，但钱包尚未到账。重新充值时请勿再向顾客收款。';
  const reply = await covered(takeMoney('Q71_VipPursesummit', payinfos, { remark: payinfos.REMARK }, unknown));
  const { success, unanswered, data, msg } = withVerdict(reply);
  if (success) return paidOf(recordOf(data));
  if (unanswered) await VekApiUI.alertPop({ msg: unknown, mustAnswer: true });
  else void VekApiUI.showToast(msg || '操作失败请重试');
  return undefined;
}

/** The parameters that every way of paying sends. */
export const orderOf = (payinfos: ServerRecord) => ({
  vip_id: payinfos.VIP_ID,
  depot_id: payinfos.DEPARTMENT_ID,
  pay_type: payinfos.PAY_TYPE,
  amount_in: payinfos.PSUMS,
  detail_id: payinfos.DETAIL_ID,
});

/** Payments that wait for the server's answer, one for each member. The app may end before the answer comes. */
const asked = keptBills<{ vip_id: string; msg: string }>('askedTopUps', (one) => one.vip_id);

/** Sends a payment that takes the money at once. `unknown` is shown when nobody knows what became of the payment. */
export async function takeMoney(
  name: string,
  payinfos: ServerRecord,
  params: ServerRecord,
  unknown: string,
): Promise<RequestResult> {
  const { VIP_ID, PSUMS, CHARGE_SUM: charge_sum, REWARD_SUM: reward_sum, CHARGE_REMARK: charge_remark } = payinfos;
  asked.keep({ vip_id: String(VIP_ID), msg: `${Dates.format(new Date(), 'MM-dd HH:mm')} 充值${PSUMS}元：${unknown}` });
  const sent = { ...orderOf(payinfos), charge_sum, reward_sum, charge_remark, ...params };
  const reply = await request(`Dorv_Payment.dll/Dorv_Payment/${name}`, sent);
  asked.drop(String(VIP_ID));
  return reply;
}

/** Whether this page is on top. A page that lies over this one may be taking the member's money, and asks the same questions. */
const isInFront = () => device.windows.names().at(-1) === device.page.window;

/** Tells the clerk about a payment without an answer. Otherwise she would ask the member for the money again. */
async function tellUnanswered(): Promise<void> {
  const own = asked.read().find((one) => one.vip_id === String(vip_id));
  if (!own || !isInFront()) return;
  asked.drop(own.vip_id);
  await VekApiUI.alertPop({ msg: own.msg, mustAnswer: true });
}

/**
 * What the wallet has to be told about a payment. The phone keeps it until the wallet has the money, because the app may end
 * before.
 */
interface Owed {
  v1: ServerRecord;
  /** Only a QR code has this. The member may have paid the code or not. */
  pay_type?: string;
}

const owed = keptBills<Owed>('owedTopUps', ({ v1 }) => v1.bill_id);

const creditFor = (payinfos: ServerRecord, bill_id: string) => ({
  vip_id: payinfos.VIP_ID,
  department_id: payinfos.DEPARTMENT_ID,
  type: '0',
  change_amount: payinfos.CHARGE_SUM,
  remark: payinfos.REMARK,
  charge_remark: payinfos.CHARGE_REMARK,
  purse_date: Dates.format(new Date(), 'yyyy-MM-dd HH:mm:ss'),
  bill_id,
  pay_sum: payinfos.PSUMS,
  reward_sum: payinfos.REWARD_SUM,
});

export const checkQrCode = (bill_id: string, pay_type: string) =>
  request('Dorv_Payment.dll/Dorv_Payment/Q71_App_Check_VipPursePay', { bill_id, pay_type });

/** Called when the member gets to see the QR code, which she can pay from now on. */
export const handOutQrCode = (payinfos: ServerRecord, bill_id: string) =>
  owed.keep({ v1: creditFor(payinfos, bill_id), pay_type: payinfos.PAY_TYPE });

/**
 * The bills of the payments that are in the wallet. A row has its bill in `bill_id`, or in the field where a purchase has its
 * own.
 */
async function creditedBills(query: ServerRecord): Promise<RequestResult<string[]>> {
  const result = await request('MiraBrelService.vip_purse.QueryVipPurseRecordService', query);
  return { ...result, data: rowsOf(result.data).map((record) => text(record, 'bill_id', 'p0670_id')) };
}

const topUpOf = ({ vip_id, type, bill_id }: ServerRecord) => ({
  service: creditedBills,
  params: { vip_id, type, pageIndex: 1, pageSize: 15 },
  // The quotes belong to the proof, because a longer number may contain this one.
  proof: bill_id && `"${bill_id}"`,
});

/** Adds the money to the wallet, as often as the clerk wants to try. */
async function addVipPurseLog(v1: ServerRecord): Promise<boolean> {
  owed.keep({ v1 });
  const credited = await save({
    service: async (params) => withVerdict(await request('miraBillsVipService.purse.UpdateVipPurseService', params)),
    params: { v1 },
    lookUp: topUpOf(v1),
    retry: ({ unanswered }) => ({
      msg: `${unanswered ? '没有收到答复，会员账号可能已经到账' : '增加会员账号金额失败'}，支付单号：${v1.bill_id}`,
      sureText: '重试',
      // The money is taken already, so a back key that was meant for the wait must not close this question.
      mustAnswer: true,
    }),
  });
  if (credited) owed.drop(v1.bill_id);
  return Boolean(credited);
}

async function payAndCredit({ scheme, detail_id, paid, credited, reason }: TopUp, sheet: Sheet): Promise<Paid | undefined> {
  const payType = await covered(Brel.toChoosePayTypes({ type: 'VIP_PURSE', amount: paid, ...sheet }));
  if (!payType) return undefined;
  const payinfos = {
    SCHEME_NAME: scheme,
    AMOUNT_IN: credited,
    VIP_ID: vip_id,
    PAY_TYPE: payType.PAY_TYPE,
    PAY_TYPE_NAME: payType.PAY_TYPE_NAME,
    DEPARTMENT_ID: VekApi.getLoginUser().DEPARTID,
    DETAIL_ID: detail_id,
    PSUMS: paid,
    CHARGE_SUM: credited,
    REWARD_SUM: VekApi.getFloatValue(credited - paid),
    REMARK: reason,
    CHARGE_REMARK: scheme,
  };
  const payment = await doVipPursePay(payinfos);
  return payment && (await addVipPurseLog(creditFor(payinfos, payment.bill_id))) ? payment : undefined;
}

/** Runs one top-up at a time. The event `told` is sent with the payment once the wallet has the money. */
async function inTurn(work: () => Promise<Paid | undefined>, told = eventName): Promise<boolean> {
  if (isUnderWay) return false;
  isUnderWay = true;
  const payment = await work().finally(() => (isUnderWay = false));
  if (!payment) return false;
  if (told) VekApiUI.sendEvent(told, payment);
  void VekApiUI.showToast('充值成功');
  return true;
}

/** Whether the member has paid and the wallet doesn't know it. If nobody can tell, the next page asks again. */
async function isStillOwed({ v1, pay_type }: Owed): Promise<boolean> {
  if (pay_type) {
    const state = codeState(await checkQrCode(v1.bill_id, pay_type), v1.purse_date);
    if (state === 'over') owed.drop(v1.bill_id);
    if (state !== 'paid') return false;
  }
  const { success, data } = await creditedBills(topUpOf(v1).params);
  const isCredited = success && data.includes(v1.bill_id);
  if (isCredited) owed.drop(v1.bill_id);
  return success && !isCredited;
}

/** Bills that this page has asked the clerk about. It asks about them again only before it takes other money. */
const askedAbout = new Set<string>();

async function credit({ v1 }: Owed): Promise<Paid | undefined> {
  askedAbout.add(v1.bill_id);
  const wantsIt = await VekApiUI.confirmPop({
    title: '充值未到账',
    msg: `有一笔${v1.pay_sum}元的充值已收款，但尚未到账，支付单号：${v1.bill_id}`,
    sureText: '充值到账',
    cancelText: '已另行处理',
    // With the back key or the closing mark, the clerk leaves the payment for later.
    showHead: true,
    showClosebtn: true,
    closeBtnEvent: false,
  });
  if (wantsIt) return (await addVipPurseLog(v1)) ? paidOf(v1) : undefined;
  const forget = { msg: `确定${v1.pay_sum}元已另行处理？以后不再提醒，也不能再充值到账。`, sureText: '不再提醒' };
  if (wantsIt === false && (await VekApiUI.confirmPop(forget))) owed.drop(v1.bill_id);
  return undefined;
}

/** The member's payments that are missing in her wallet. */
async function findDue(): Promise<Owed[]> {
  const own = owed.read().filter(({ v1 }) => String(v1.vip_id) === String(vip_id));
  const due = await Promise.all(own.map(isStillOwed));
  return own.filter((_, at) => due[at]);
}

async function creditAll(due: Owed[], told?: string): Promise<void> {
  for (const one of due) {
    const isOpen = owed.read().some(({ v1 }) => v1.bill_id === one.v1.bill_id);
    if (isInFront() && isOpen) await inTurn(() => credit(one), told);
  }
}

/**
 * The wallet and both top-up pages call this when they open: the member may have paid after the clerk had left, or the money
 * could not be added to the wallet. The event `told` says that the wallet has got more money.
 */
export async function finishTopUps(told?: string): Promise<void> {
  await tellUnanswered();
  const due = await findDue();
  await creditAll(
    due.filter(({ v1 }) => !askedAbout.has(v1.bill_id)),
    told,
  );
}

/** Asks how the member pays, takes her money and adds it to her wallet. True when the money is in the wallet. */
export async function topUp(wanted: TopUp, sheet: Sheet): Promise<boolean> {
  if (isUnderWay) return false;
  const due = await covered(findDue());
  if (!due.length) return inTurn(() => payAndCredit(wanted, sheet));
  // The member has paid before, perhaps the last QR code, and must not pay twice.
  await creditAll(due);
  return false;
}

/** For both top-up pages: if the clerk left after the payment and before the wallet has the money, the member would lose it. */
export function onKeyBackCall(): boolean {
  if (isUnderWay) void VekApiUI.showToast('正在充值，请稍候');
  return !isUnderWay;
}
