import type { Bill } from '../../cashier/tables/selling';
import { couponState } from '../../promotions/tables/coupons';
import type { Database } from '../../server/database';
import { type Ask, Refusal } from '../../server/service';
import { findMember } from '../find';
import type { Member } from '../tables/members';

/** The member whom a call names. Some services name the key `vip_code` or `query_value`. */
export function memberOf({ db, text }: Ask): Member {
  const member = findMember(db, text('vip_id', 'vip_code', 'query_value'));
  if (!member) throw new Refusal('没有找到该会员');
  return member;
}

/** The member's sales and returns, the latest first. */
export function billsOf(ask: Ask): Bill[] {
  const { id } = memberOf(ask);
  return ask.db.bills
    .filter(({ memberId, state }) => memberId === id && state === 'settled')
    .sort((a, b) => b.soldAt.localeCompare(a.soldAt));
}

/** The bills of the years that the call names in `date`, as "2023,2026"; without `date`, all bills. */
export function billsOfYears(ask: Ask, bills = billsOf(ask)): Bill[] {
  const [first = '0000', last = '9999'] = ask.list('date');
  return bills.filter(({ soldAt }) => first <= soldAt.slice(0, 4) && soldAt.slice(0, 4) <= last);
}

export const usableCoupons = (db: Database, { id }: Member): number =>
  db.coupons.filter((coupon) => coupon.memberId === id && couponState(coupon) === 'unused').length;
