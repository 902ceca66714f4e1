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

// Points and wallet stand on an open bill as a promise. The member loses them only when the sale is made.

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

/** Those that are not set against the bill's tag price already. */
const freePoints = (bill: Bill, member: Member) => round(member.points - (bill.tagPoints ?? 0));

/** Takes the place of an earlier exchange on the bill. */
export function cashOut(db: Database, bill: Bill, points: number, amount: number): void {
  const member = memberOf(db, bill);
  if (bill.mode === 2) throw new Refusal('预售单不能使用积分抵现');
  if (points > freePoints(bill, member)) throw new Refusal(`会员积分不足，当前可用${freePoints(bill, member)}`);
  if (amount < 0 || amount > dueBeforePoints(db, bill)) throw new Refusal('抵现金额不能超过应收金额');
  Object.assign(bill, { payerId: member.id, cashedPoints: points });
  setPayment(bill, 'SCORE', amount);
  splitBill(db, bill);
}

/** The code on a member's card is the end of its number. */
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
/** These, and those that are set against the tag price. */
const pointsToSpend = (bill: Bill) => round(pointsToCash(bill) + (bill.tagPoints ?? 0));

/**
 * What the member's other bills count on of which she has paid the rest, or is paying it. They can't be changed any more,
 * so it is theirs.
 */
const heldElsewhere = (db: Database, bill: Bill, of: (other: Bill) => number): number =>
  db.bills
    .filter((other) => other.state === 'open' && other !== bill && other.memberId === bill.memberId && isBeingPaid(db, other))
    .reduce((sum, other) => sum + of(other), 0);

/** The points that a member can set against the bill's tag price. */
export const pointsLeft = (db: Database, bill: Bill): number =>
  round((byId(db.members, bill.memberId)?.points ?? 0) - heldElsewhere(db, bill, pointsToSpend));

/** Why the member can't give what the bill counts on: another has agreed to it, or she has spent it meanwhile. "" when she can. */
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

/** Takes off the bill what its member can't give any more, as no clerk can. Not once she is paying the rest. */
export function dropUnbacked(db: Database, bill: Bill): void {
  if (!lackOfMeans(db, bill) || isBeingPaid(db, bill)) return;
  for (const payType of ['SCORE', 'VIPPURSE']) setPayment(bill, payType, 0);
  delete bill.payerId;
}

export function checkMeans(db: Database, bill: Bill): void {
  const lack = lackOfMeans(db, bill);
  if (lack) throw new Refusal(`${lack}，请返回重新结算`);
}

/** The member pays what the bill says; on a return she gets it back. */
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
