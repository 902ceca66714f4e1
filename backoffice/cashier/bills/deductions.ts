import { changeCard } from '../../distribution/cards/ledger';
import { couponState, type Coupon } from '../../promotions/tables/coupons';
import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { Refusal } from '../../server/service';
import type { Bill } from '../tables/selling';
import type { ValueCard } from '../tables/valueCards';
import { isReturn } from './open';
import { paidShare, setPayment, totals } from './split';

// Before money, a bill is paid with coupons, stored-value cards and points. Points lower the tag price.

export const findCoupon = (db: Database, code: string) => db.coupons.find((coupon) => coupon.code === code);
export const typeOf = (db: Database, coupon: Coupon) => byId(db.couponTypes, coupon.typeId)!;
export const couponsOn = (db: Database, bill: Bill): Coupon[] => (bill.couponCodes ?? []).map((code) => findCoupon(db, code)!);

/** A coupon or card on one open bill can't be spent on another: the first bill's customer may be paying at this moment. */
const isHeldElsewhere = (db: Database, bill: Bill, holds: (other: Bill) => boolean | undefined) =>
  db.bills.some((other) => other.state !== 'settled' && other !== bill && holds(other));

/** Why the customer can't use a coupon today, whatever is on the bill; "" when the coupon can be used. */
export function faultOfCoupon(db: Database, bill: Bill, coupon: Coupon): string {
  const { range } = typeOf(db, coupon);
  if (isReturn(bill)) return '退货单不能用券';
  if (couponState(coupon) !== 'unused') return coupon.usedAt ? '该券已使用' : '该券已过期';
  if (coupon.validFrom > day()) return '该券还没有到使用时间';
  if (range === 1 && !bill.memberId) return '该券限会员使用';
  if (range === 2 && bill.memberId) return '该券限非会员使用';
  if (range === 3 && bill.memberId !== coupon.memberId) return '该券限领券会员本人使用';
  return isHeldElsewhere(db, bill, ({ couponCodes }) => couponCodes?.includes(coupon.code)) ? '该券正在其他单据中使用' : '';
}

export function faultOfCard(db: Database, bill: Bill, card: ValueCard): string {
  if (isReturn(bill)) return '退货单不能使用储值卡';
  if (card.validTo < day()) return '该储值卡已过期';
  if (card.balance <= 0) return '该储值卡余额为0';
  return isHeldElsewhere(db, bill, ({ cards }) => cards?.some(({ id }) => id === card.id)) ? '该储值卡正在其他单据中使用' : '';
}

/** Works out what the coupons and then the cards pay. Returns the coupons that don't fit the bill, each with the reason. */
export function deduct(db: Database, bill: Bill): { coupon: Coupon; fault: string }[] {
  const due = Math.max(0, totals(bill).due);
  const paid = { COUPON1: 0, COUPON2: 0, CASHCARD: 0 };
  let left = due;
  const pay = (payType: keyof typeof paid, most: number) => {
    const amount = round(Math.min(left, most));
    paid[payType] += amount;
    left = round(left - amount);
    return amount;
  };

  let hasRate = false;
  const refused = couponsOn(db, bill).flatMap((coupon) => {
    const { kind, value, minAmount } = typeOf(db, coupon);
    const fault =
      faultOfCoupon(db, bill, coupon) ||
      (due < minAmount ? `单笔满${minAmount}元可用` : '') ||
      (kind === 'discount' && hasRate ? '每单限用一张折扣券' : '') ||
      (kind !== 'gift' && !left ? '本单已无可抵扣的金额' : '');
    if (fault) return [{ coupon, fault }];
    hasRate ||= kind === 'discount';
    pay(kind === 'voucher' ? 'COUPON2' : 'COUPON1', kind === 'discount' ? due * (1 - value) : value);
    return [];
  });
  for (const card of bill.cards ?? []) card.amount = pay('CASHCARD', byId(db.valueCards, card.id)!.balance);
  for (const [payType, amount] of Object.entries(paid)) setPayment(bill, payType, amount);
  return refused;
}

/** Refuses a sale whose coupons have been used, or whose cards hold too little by now. */
export function checkDeductions(db: Database, bill: Bill): void {
  const used = couponsOn(db, bill).find(({ usedAt }) => usedAt);
  if (used) throw new Refusal(`券${used.code}已使用`);
  const short = bill.cards?.find(({ id, amount }) => byId(db.valueCards, id)!.balance < amount);
  if (short) throw new Refusal(`储值卡${short.id}余额不足`);
  if ((bill.tagPoints ?? 0) > (byId(db.members, bill.memberId)?.points ?? 0)) throw new Refusal('会员的可用积分不足');
}

/** When the sale is made, its coupons become used, and the cards and the member's points go down by what they paid. */
export function spendDeductions(db: Database, bill: Bill): void {
  for (const coupon of couponsOn(db, bill)) Object.assign(coupon, { usedAt: bill.soldAt, billId: bill.id });
  for (const { id, amount } of bill.cards ?? []) {
    changeCard(db, byId(db.valueCards, id)!, -amount, bill.id);
  }
  if (!bill.tagPoints) return;
  const { id: billId, memberId, storeId, tagPoints } = bill;
  const member = byId(db.members, memberId)!;
  member.points = round(member.points - tagPoints);
  db.pointsChanges.push({ id: db.newId(), memberId, storeId, billId, points: -tagPoints, date: day(), reason: '抵吊牌价' });
  // From now on the goods have the price that the customer paid, in all figures and when the goods come back.
  const share = paidShare(bill);
  for (const line of bill.lines) line.price *= share;
  bill.tagPoints = 0;
}
