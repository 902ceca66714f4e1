import { firstSale } from '../../cashier/bills/open';
import type { Bill } from '../../cashier/tables/selling';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import type { Ask } from '../../server/service';
import type { Store } from '../../stores/tables/places';
import { figures, round } from '../figures';
import { weeksOf } from '../periods/weeks';
import { isIn, type Period } from './periods';

/** The sales and the targets of these stores, or of one clerk in them. */
export function salesOfStores(db: Database, stores: Store[], clerkId = '') {
  const ids = new Set(stores.map(({ id }) => id));
  const isMeant = ({ clerkShares }: Bill) => !clerkId || clerkShares.some((share) => share.clerkId === clerkId);
  const bills = db.bills.filter((bill) => bill.state === 'settled' && ids.has(bill.storeId) && isMeant(bill));
  const targets = db.targets.filter((row) => row.clerkId === clerkId && ids.has(row.storeId));
  const sold = (period: Period) => bills.filter(({ soldAt }) => isIn(period, soldAt));
  return {
    bills,
    sold,
    figures: (period: Period) => figures(sold(period), clerkId),
    target: (period: Period) => round(targets.reduce((sum, row) => sum + (isIn(period, row.day) ? row.amount : 0), 0)),
  };
}

/** The bills with which members bought again: all except each member's first purchase and its returns. */
export function rebuys(db: Database, bills: Bill[]): Bill[] {
  const firsts = new Map<string, Bill>();
  for (const bill of db.bills) {
    if (!bill.memberId || bill.state !== 'settled') continue;
    const known = firsts.get(bill.memberId);
    if (!known || bill.soldAt < known.soldAt) firsts.set(bill.memberId, bill);
  }
  return bills.filter((bill) => bill.memberId && firsts.get(bill.memberId) !== firstSale(db, bill));
}

/** A period's weeks up to now, with their numbers in the year. Days outside of the period don't count. */
export function weekRows({ period }: Ask, { figures: soldIn, target }: ReturnType<typeof salesOfStores>) {
  return weeksOf(Number(period.begin.slice(0, 4)))
    .map((week, at) => ({
      toWeek: at + 1,
      begin: week.begin > period.begin ? week.begin : period.begin,
      end: week.end < period.end ? week.end : period.end,
    }))
    .filter(({ begin, end }) => begin <= end && begin <= day())
    .map(({ toWeek, ...days }) => ({
      toWeek,
      weekTime: `${days.begin.slice(5)}~${days.end.slice(5)}`,
      saleSums: soldIn(days).amount,
      indicatorSum: target(days),
    }));
}
