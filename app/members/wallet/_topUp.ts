// A top-up, from the choice of how to pay until the money is in the wallet. What the member has paid earlier comes first.
import { Brel, VekApi, VekApiUI } from 'core';
import { covered } from 'kit';
import type { Paid } from '../shared/payCode/opener';
import { addVipPurseLog, askedAbout, creditFor, findOwed, type Owed, settle } from './_owed';
import { doVipPursePay, tellUnanswered } from './_payment';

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

/** The member is offered the top-up schemes that the user's store has for her card type. */
export const schemeQuery = () => ({
  department_id: VekApi.getLoginUser().DEPARTID,
  viptype_id: device.page.params.viptype_id ?? '',
});

/** True from the moment when the money is taken until it is in the wallet. */
let isUnderWay = false;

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

/** Whether this page is on top. A page that lies over this one may be taking the member's money, and asks the same questions. */
const isOnTop = () => device.windows.names().at(-1) === device.page.window;

async function settleAll(payments: Owed[], told?: string): Promise<void> {
  for (const payment of payments) if (isOnTop()) await inTurn(() => settle(payment), told);
}

/**
 * The wallet and both top-up pages call this when they open: the member may have paid after the clerk had left, or the money
 * could not be added to the wallet. The event `told` says that the wallet has got more money.
 */
export async function finishTopUps(told?: string): Promise<void> {
  if (isOnTop()) await tellUnanswered(String(vip_id));
  const payments = await findOwed(String(vip_id));
  await settleAll(
    payments.filter(({ v1 }) => !askedAbout.has(v1.bill_id)),
    told,
  );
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

/** Asks how the member pays, takes her money and adds it to her wallet. True when the money is in the wallet. */
export async function topUp(wanted: TopUp, sheet: Sheet): Promise<boolean> {
  if (isUnderWay) return false;
  const earlier = await covered(findOwed(String(vip_id)));
  if (!earlier.length) return inTurn(() => payAndCredit(wanted, sheet));
  // The member has paid before, perhaps the last QR code, and must not pay twice.
  await settleAll(earlier);
  return false;
}

/** For the wallet and both top-up pages: if the clerk left before the wallet has the money, the member would lose it. */
export function onKeyBackCall(): boolean {
  if (isUnderWay) void VekApiUI.showToast('正在充值，请稍候');
  return !isUnderWay;
}
