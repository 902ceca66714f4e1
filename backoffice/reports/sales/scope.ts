import type { Bill } from '../../cashier/tables/selling';
import { clerkRole, type User } from '../../clerks/tables/people';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { groupBy } from '../../server/lookup';
import type { Ask } from '../../server/service';
import { fiscalDays } from '../../settings/fiscalCalendar';
import type { Store } from '../../stores/tables/places';
import { figures, round } from '../figures';
import { isIn, type Period } from './periods';

/** What these stores, or one clerk in them, have sold and were to sell. */
export function salesIn(db: Database, stores: Store[], clerkId = '') {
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

export const percent = (part: number, of: number): number => (of > 0 ? round((part * 100) / of) : 0);

/** Those who are to sell in a store, and whoever else is credited with one of these bills. */
export function sellersOf(db: Database, storeId: string, bills: Bill[]): User[] {
  const credited = new Set(bills.flatMap(({ clerkShares }) => clerkShares.map(({ clerkId }) => clerkId)));
  const isClerk = (user: User) => user.storeId === storeId && user.roleIds.includes(clerkRole) && user.enabled && !user.hasLeft;
  return db.users.filter((user) => credited.has(user.id) || isClerk(user));
}

/** What members bought again: all but the first purchase of each. */
export function rebuys(db: Database, bills: Bill[]): Bill[] {
  const firsts = new Map<string, Bill>();
  for (const bill of db.bills) {
    if (!bill.memberId || bill.state !== 'settled') continue;
    const known = firsts.get(bill.memberId);
    if (!known || bill.soldAt < known.soldAt) firsts.set(bill.memberId, bill);
  }
  return bills.filter((bill) => bill.memberId && firsts.get(bill.memberId) !== bill);
}

/** The weeks of a period that have begun, by their numbers in the year. The first and the last have only the days that lie in it. */
export function weekRows(ask: Ask, { figures: soldIn, target }: ReturnType<typeof salesIn>) {
  const days = fiscalDays().filter(({ YEAR_DATE }) => ask.during(YEAR_DATE));
  const weeks = [...groupBy(days, ({ WEEK_NUM }) => String(WEEK_NUM))];
  return weeks
    .filter(([, [first]]) => first!.YEAR_DATE <= day())
    .map(([toWeek, week]) => {
      const period = { begin: week[0]!.YEAR_DATE, end: week.at(-1)!.YEAR_DATE };
      return {
        toWeek,
        weekTime: `${period.begin.slice(5)}~${period.end.slice(5)}`,
        saleSums: soldIn(period).amount,
        indicatorSum: target(period),
      };
    });
}
