/*
 * Works out what acquisition schemes brought each clerk and turns that into a ranking. resultsOf
 * first collects the members, coupons, bills and shares that count for all clerks together, then
 * divides them among the clerks. ranked takes those results, orders them by one chosen figure and
 * shapes the rows for the client.
 */
import { firstSale } from '../../cashier/bills/open';
import type { User } from '../../clerks/tables/people';
import { figures } from '../../reports/figures';
import { byId } from '../../server/lookup';
import type { Ask } from '../../server/service';
import type { AcquisitionScheme } from './tables/schemes';

export interface Result {
  clerk: User;
  saleSums: number;
  saleNums: number;
  newVipNum: number;
  newFanNum: number;
  bringNewNum: number;
  couponReceiveNum: number;
  couponUsedNum: number;
}

/** The figure by which each kind of ranking sorts. */
const measures: Record<string, (result: Result) => number> = {
  0: ({ saleSums }) => saleSums,
  1: ({ newVipNum }) => newVipNum,
  2: ({ couponReceiveNum }) => couponReceiveNum,
  3: ({ couponUsedNum }) => couponUsedNum,
};

/**
 * What schemes have brought each clerk in the call's period: the members who joined while a scheme ran, the coupons that members
 * got in that time, and the purchases of these members or with these coupons.
 */
export function resultsOf(ask: Ask, schemes: AcquisitionScheme[], clerks: User[]): Result[] {
  const { db, during } = ask;
  // Both end days of a scheme count. A date inside two overlapping schemes still counts once,
  // because one match is enough.
  const isWhile = (date: string) => during(date) && schemes.some(({ begin, end }) => date >= begin && date <= end);
  const won = new Set(db.members.filter(({ joinedOn }) => isWhile(joinedOn)).map(({ id }) => id));
  const coupons = db.coupons.filter(({ issuedOn }) => isWhile(issuedOn));
  const paid = new Set(coupons.map(({ billId }) => billId));
  // A bill by a new member that was also paid with a coupon passes this filter once, so its amount
  // isn't doubled.
  const bills = db.bills.filter((bill) => during(bill.soldAt) && (won.has(bill.memberId) || paid.has(firstSale(db, bill).id)));
  const shares = db.schemeShares.filter(
    ({ schemeId, sharedOn }) => during(sharedOn) && schemes.some(({ id }) => id === schemeId),
  );
  return clerks.map((clerk) => {
    // Bills and coupons go to the clerk to whom the member is assigned, whoever made the sale.
    // Those whose member can't be found go to nobody.
    const isOwn = ({ memberId }: { memberId: string }) => byId(db.members, memberId)?.clerkId === clerk.id;
    const members = db.members.filter(({ id, clerkId }) => clerkId === clerk.id && won.has(id));
    const sold = figures(bills.filter(isOwn));
    const received = coupons.filter(isOwn);
    return {
      clerk,
      saleSums: sold.amount,
      saleNums: sold.bills,
      newVipNum: members.length,
      newFanNum: members.filter(({ openId }) => openId).length,
      bringNewNum: shares.filter(({ clerkId }) => clerkId === clerk.id).reduce((sum, { visitors }) => sum + visitors, 0),
      couponReceiveNum: received.length,
      couponUsedNum: received.filter(({ usedAt }) => usedAt).length,
    };
  });
}

/** The results, the best first. Equal results have the same rank. */
export function ranked({ db }: Ask, results: Result[], kind: string) {
  // An unknown kind ranks by sales.
  const valueOf = measures[kind] ?? measures[0]!;
  // A sorted copy of the figures gives the ranks: with 9, 7, 7, 4 the first position of each value
  // makes the ranks 1, 2, 2 and 4.
  const values = results.map(valueOf).sort((a, b) => b - a);
  // This sort reorders the caller's array itself.
  return results
    .sort((a, b) => valueOf(b) - valueOf(a))
    .map((result) => {
      // saleSums is taken out of the counts because a clerk without sales shows "-" there. The
      // ranking has already used the number.
      const { clerk, saleSums, ...counts } = result;
      return {
        ...counts,
        rankId: values.indexOf(valueOf(result)) + 1,
        clerkId: clerk.id,
        clerkName: clerk.name,
        clerkImg: clerk.photo,
        departmentName: byId(db.stores, clerk.storeId)?.name ?? '',
        saleSums: counts.saleNums ? saleSums : '-',
      };
    });
}
