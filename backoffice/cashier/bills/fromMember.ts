import type { Member } from '../../members/tables/members';
import { changeWallet } from '../../members/wallet/ledger';
import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { Refusal } from '../../server/service';
import { parameter } from '../../settings/services/parameters';
import type { Bill } from '../tables/selling';
import { isBeingPaid } from './open';
import { choosePayment, dueBeforePoints, paidWith, setPayment, splitBill } from './split';

// An open bill only notes the points and the wallet amount. The member loses them when the sale is made.

export function memberOf(db: Database, bill: Bill): Member {
  const member = byId(db.members, bill.memberId);
  if (!member) throw new Refusal('单据尚未录入会员信息');
  return member;
}

export function cashOutRule(db: Database, { storeId }: Bill) {
  const rule = db.cashOutRules.find((found) => found.storeId === storeId);
  if (!rule) throw new Refusal('店铺没有开通积分抵现');
  return rule;
}

/** The member's points, without those that already lower the bill's tag price. */
const freePoints = (bill: Bill, member: Member) => round(member.points - (bill.tagPoints ?? 0));

/** Pays with points. An earlier payment with points on the bill is replaced. */
export function cashOut(db: Database, bill: Bill, points: number, amount: number): void {
  const member = memberOf(db, bill);
  if (bill.mode === 2) throw new Refusal('预售单不能使用积分抵现');
  if (points > freePoints(bill, member)) throw new Refusal(`会员积分不足，当前可用${freePoints(bill, member)}`);
  if (amount < 0 || amount > dueBeforePoints(db, bill)) throw new Refusal('抵现金额不能超过应收金额');
  Object.assign(bill, { payerId: member.id, cashedPoints: points });
  setPayment(bill, 'SCORE', amount);
  splitBill(db, bill);
}

/** The code on a member's card is the last six digits of the card number. */
const cardCode = ({ cardNo }: Member) => cardNo.slice(-6);

export function payFromWallet(db: Database, bill: Bill, amount: number, code: string): void {
  const member = memberOf(db, bill);
  const verification = parameter(db, '5157', bill.storeId);
  const expected = verification === '1' ? db.smsCodes.get(member.mobile) : cardCode(member);
  if (['1', '2'].includes(verification) && (!code || code !== expected)) throw new Refusal('验证码不正确');
  if (amount < 0) throw new Refusal('使用金额不正确');
  if (amount > member.walletBalance) throw new Refusal(`会员钱包余额不足，当前余额${member.walletBalance}元`);
  choosePayment(db, bill, 'VIPPURSE', amount);
  bill.payerId = member.id;
}

const pointsToCash = (bill: Bill) => (paidWith(bill, 'SCORE') ? (bill.cashedPoints ?? 0) : 0);
/** The points that pay as money, and those that lower the tag price. */
const pointsToSpend = (bill: Bill) => round(pointsToCash(bill) + (bill.tagPoints ?? 0));

/**
 * The points or the wallet amount that other open bills of the member use, if the customer is paying the rest of them or has paid
 * it. Such bills can't be changed any more, so this bill can't have that amount.
 */
const heldElsewhere = (db: Database, bill: Bill, of: (other: Bill) => number): number =>
  db.bills
    .filter((other) => other.state === 'open' && other !== bill && other.memberId === bill.memberId && isBeingPaid(db, other))
    .reduce((sum, other) => sum + of(other), 0);

/** The points that a member can set against the bill's tag price. */
export const pointsLeft = (db: Database, bill: Bill): number =>
  round((byId(db.members, bill.memberId)?.points ?? 0) - heldElsewhere(db, bill, pointsToSpend));

/** Why the member can't pay the bill's points or wallet amount: another member agreed to pay, or too little is left; else "". */
export function lackOfMeans(db: Database, bill: Bill): string {
  const [points, amount] = [pointsToSpend(bill), paidWith(bill, 'VIPPURSE')];
  if (points <= 0 && amount <= 0) return '';
  const member = byId(db.members, bill.memberId);
  const hasPromised = pointsToCash(bill) > 0 || amount > 0;
  if (!member || (hasPromised && bill.payerId && bill.payerId !== member.id)) return '单据会员已变化';
  if (points > 0 && points > pointsLeft(db, bill)) return '会员积分不足';
  const inWallet = round(member.walletBalance - heldElsewhere(db, bill, (other) => paidWith(other, 'VIPPURSE')));
  return amount > inWallet ? '会员钱包余额不足' : '';
}

/**
 * Takes points and wallet off the bill when the member can't pay them any more, since a clerk can't do so. The bill stays as it
 * is once the customer is paying the rest.
 */
export function dropUnbacked(db: Database, bill: Bill): void {
  if (!lackOfMeans(db, bill) || isBeingPaid(db, bill)) return;
  for (const payType of ['SCORE', 'VIPPURSE']) setPayment(bill, payType, 0);
  delete bill.payerId;
}

export function checkMeans(db: Database, bill: Bill): void {
  const lack = lackOfMeans(db, bill);
  if (lack) throw new Refusal(`${lack}，请返回重新结算`);
}

/** Takes the bill's points and wallet amount from the member. On a return the member gets them back. */
export function chargeMember(db: Database, bill: Bill, userId: string): void {
  const { id: billId, memberId, storeId } = bill;
  const [points, amount] = [pointsToCash(bill), paidWith(bill, 'VIPPURSE')];
  if (amount && memberId) changeWallet(db, { memberId, storeId, billId, userId, type: '1', amount: -amount });
  if (!points) return;
  const member = memberOf(db, bill);
  member.points = round(member.points - points);
  const reason = points > 0 ? '积分抵现' : '退货返还';
  db.pointsChanges.push({ id: db.newId(), memberId, storeId, billId, points: -points, date: day(), reason });
}
