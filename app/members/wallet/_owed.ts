// Money that a member has paid and her wallet doesn't have yet. The phone keeps each payment until the wallet has the money,
// because the app may end before, and the member may pay a QR code after the clerk has left its page.
import { Dates, type RequestResult, type ServerRecord, VekApiUI, withVerdict } from 'core';
import { figure, request, rowsOf, save, text } from 'kit';
import { codeState, keptBills } from '../shared/payCode/keptBills';
import { type Paid, paidOf } from '../shared/payCode/opener';
import { checkQrCode } from './_payment';

export interface Owed {
  /** What the wallet has to be told about the payment. */
  v1: ServerRecord;
  /** Only a QR code has this. The member may have paid the code or not. */
  pay_type?: string;
}

const owed = keptBills<Owed>('owedTopUps', ({ v1 }) => v1.bill_id);

export const creditFor = (payinfos: ServerRecord, bill_id: string) => ({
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
export async function addVipPurseLog(v1: ServerRecord): Promise<boolean> {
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

/** The member's payments that are missing in her wallet. */
export async function findOwed(vip_id: string): Promise<Owed[]> {
  const own = owed.read().filter(({ v1 }) => String(v1.vip_id) === vip_id);
  const isOwed = await Promise.all(own.map(isStillOwed));
  return own.filter((_, at) => isOwed[at]);
}

/** Bills that this page has asked the clerk about. It asks about them again only before it takes other money. */
export const askedAbout = new Set<string>();

/** Asks the clerk about an earlier payment, and adds the money to the wallet if she wants that. */
export async function settle({ v1 }: Owed): Promise<Paid | undefined> {
  // Another page may have settled the payment meanwhile.
  if (!owed.read().some((one) => one.v1.bill_id === v1.bill_id)) return undefined;
  askedAbout.add(v1.bill_id);
  const amount = `${figure(v1.pay_sum)}元`;
  const wantsIt = await VekApiUI.confirmPop({
    title: '充值未到账',
    msg: `有一笔${amount}的充值已收款，但尚未到账，支付单号：${v1.bill_id}`,
    sureText: '充值到账',
    cancelText: '已另行处理',
    // With the back key or the closing mark, the clerk leaves the payment for later.
    showHead: true,
    showClosebtn: true,
    closeBtnEvent: false,
  });
  if (wantsIt) return (await addVipPurseLog(v1)) ? paidOf(v1) : undefined;
  const forget = { msg: `确定${amount}已另行处理？以后不再提醒，也不能再充值到账。`, sureText: '不再提醒' };
  if (wantsIt === false && (await VekApiUI.confirmPop(forget))) owed.drop(v1.bill_id);
  return undefined;
}
