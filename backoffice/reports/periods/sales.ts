import type { Bill } from '../../cashier/tables/selling';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { groupBy } from '../../server/lookup';
import { Refusal } from '../../server/service';
import { completion } from '../../tasks/tables/targets';
import { credited, figures, percentOf, round } from '../figures';
import { isIn, type Period } from '../sales/periods';
import { sellersOf } from '../sellers';

/** The store, the clerk and the period for which sales are counted. */
export interface Scope extends Period {
  storeId: string;
  /** Empty: the whole store. */
  clerkId: string;
}

export const channels = { '0': '门店', '1': '会员商城', '2': 'NC订单' };

/** All sales through a channel; without `channel`, the sales through all channels. */
export function soldThrough(db: Database, channel = ''): Bill[] {
  if (channel === '0') return db.bills;
  if (channel in channels) return db.channelBills.filter((bill) => bill.channel === channel);
  return [...db.bills, ...db.channelBills];
}

/** The sales among these bills that belong to the scope. */
export const salesIn = (scope: Scope, bills: Bill[]): Bill[] =>
  bills.filter(
    (bill) =>
      bill.storeId === scope.storeId &&
      bill.state === 'settled' &&
      isIn(scope, bill.soldAt) &&
      (!scope.clerkId || bill.clerkShares.some(({ clerkId }) => clerkId === scope.clerkId)),
  );

/** Like `completion`, but including sales outside the store. */
export function completionOverAll(db: Database, storeId: string, clerkId: string, begin: string, end: string) {
  const { target, sold } = completion(db, storeId, clerkId, begin, end);
  const all = round(sold + figures(salesIn({ storeId, clerkId, begin, end }, db.channelBills), clerkId).amount);
  return { target, sold: all, percent: percentOf(all, target) };
}

/** The users who sell in a store, ranked by their sales. */
export function rankClerks(db: Database, scope: Scope, bills: Bill[]) {
  const sales = salesIn({ ...scope, clerkId: '' }, bills);
  const total = figures(sales).amount;
  return sellersOf(db, [scope.storeId], sales)
    .map(({ id, name }) => ({ id, name, ...figures(sales, id) }))
    .map((clerk) => ({ ...clerk, percent: percentOf(clerk.amount, total) }))
    .sort((one, other) => other.amount - one.amount);
}

/** The rank of the clerk in the store, or of the store among all stores; 0 for a clerk or a store without sales. */
export function placeOf(db: Database, scope: Scope, bills: Bill[]): number {
  if (scope.clerkId) return rankClerks(db, scope, bills).findIndex(({ id, amount }) => id === scope.clerkId && amount > 0) + 1;
  const sums = new Map(db.stores.filter(({ kind }) => kind === 'store').map(({ id }) => [id, 0]));
  for (const bill of bills) if (isIn(scope, bill.soldAt)) sums.set(bill.storeId, (sums.get(bill.storeId) ?? 0) + credited(bill));
  const own = sums.get(scope.storeId) ?? 0;
  return own > 0 ? [...sums.values()].filter((sum) => sum > own).length + 1 : 0;
}

export interface DaySales {
  date: string;
  amount: number;
  items: number;
  /** The sales in percent of the day's target. */
  percent: number;
}

/** The sales of each day of the period up to today, the latest day first. */
export function salesByDay(db: Database, scope: Scope, bills: Bill[]): DaySales[] {
  const { storeId, clerkId, begin, end } = scope;
  // Without a valid first day, the loop below would never end.
  if (!/^\d{4}-\d\d-\d\d$/.test(begin)) throw new Refusal('日期不正确');
  const sales = groupBy(salesIn(scope, bills), ({ soldAt }) => soldAt.slice(0, 10));
  const targets = new Map<string, number>();
  for (const row of db.targets)
    if (row.storeId === storeId && row.clerkId === clerkId && isIn(scope, row.day)) targets.set(row.day, row.amount);
  const days: DaySales[] = [];
  for (let ago = 0; day(-ago) >= begin; ago++) {
    const date = day(-ago);
    if (date > end) continue;
    const { amount, items } = figures(sales.get(date) ?? [], clerkId);
    days.push({ date, amount, items, percent: percentOf(amount, targets.get(date) ?? 0) });
  }
  return days;
}
