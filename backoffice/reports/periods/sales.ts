import type { Bill } from '../../cashier/tables/selling';
import { clerkRole } from '../../clerks/tables/people';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId, groupBy } from '../../server/lookup';
import { completion, credited } from '../../tasks/tables/targets';
import { round } from '../figures';

/** Whose sales, and from which to which day. */
export interface Scope {
  storeId: string;
  /** Empty: the whole store. */
  clerkId: string;
  begin: string;
  end: string;
}

export const channels = { '0': '门店', '1': '会员商城', '2': 'NC订单' };

/** All that was sold through a channel; through every one unless it is named. */
export function soldThrough(db: Database, channel = ''): Bill[] {
  if (channel === '0') return db.bills;
  if (channel in channels) return db.channelBills.filter((bill) => bill.channel === channel);
  return [...db.bills, ...db.channelBills];
}

const isWithin = ({ begin, end }: Scope, day: string) => day >= begin && day <= end;

/** Those of them that brought the store, or the clerk, something. */
export const salesIn = (scope: Scope, bills: Bill[]): Bill[] =>
  bills.filter(
    (bill) =>
      bill.storeId === scope.storeId &&
      bill.state === 'settled' &&
      isWithin(scope, bill.soldAt.slice(0, 10)) &&
      (!scope.clerkId || bill.clerkShares.some(({ clerkId }) => clerkId === scope.clerkId)),
  );

/** Amount and pieces, of which a clerk has her share. */
export function sumOf(bills: Bill[], clerkId = '') {
  let [amount, pieces] = [0, 0];
  for (const bill of bills) {
    const share = clerkId ? (bill.clerkShares.find((one) => one.clerkId === clerkId)?.percent ?? 0) / 100 : 1;
    amount += credited(bill, clerkId);
    pieces += share * bill.lines.reduce((sum, { quantity }) => sum + quantity, 0);
  }
  return { amount: round(amount), pieces: round(pieces) };
}

export const percentOf = (part: number, whole: number): number => (whole ? round((part * 100) / whole) : 0);

/** As `completion`, with what was sold outside the store. */
export function completionOverAll(db: Database, storeId: string, clerkId: string, begin: string, end: string) {
  const { target, sold } = completion(db, storeId, clerkId, begin, end);
  const all = round(sold + sumOf(salesIn({ storeId, clerkId, begin, end }, db.channelBills), clerkId).amount);
  return { target, sold: all, percent: percentOf(all, target) };
}

export interface ClerkSales {
  id: string;
  name: string;
  amount: number;
  pieces: number;
  percent: number;
}

/** The clerks of a store, and who else has sold there, by what they sold. */
export function rankClerks(db: Database, scope: Scope, bills: Bill[]): ClerkSales[] {
  const sales = salesIn({ ...scope, clerkId: '' }, bills);
  const total = sumOf(sales).amount;
  const ofClerk = new Map<string, Bill[]>();
  for (const { id, storeId, roleIds, enabled, hasLeft } of db.users)
    if (storeId === scope.storeId && roleIds.includes(clerkRole) && enabled && !hasLeft) ofClerk.set(id, []);
  for (const bill of sales)
    for (const { clerkId } of bill.clerkShares) {
      if (!ofClerk.has(clerkId)) ofClerk.set(clerkId, []);
      ofClerk.get(clerkId)!.push(bill);
    }
  return [...ofClerk]
    .map(([id, own]) => ({ id, name: byId(db.users, id)?.name ?? '', ...sumOf(own, id) }))
    .map((clerk) => ({ ...clerk, percent: percentOf(clerk.amount, total) }))
    .sort((one, other) => other.amount - one.amount);
}

/** The place of the clerk among her colleagues, or of the store among all; 0 for who is in no ranking. */
export function placeOf(db: Database, scope: Scope, bills: Bill[]): number {
  if (scope.clerkId) return rankClerks(db, scope, bills).findIndex(({ id }) => id === scope.clerkId) + 1;
  const sums = new Map(db.stores.filter(({ kind }) => kind === 'store').map(({ id }) => [id, 0]));
  for (const bill of bills)
    if (isWithin(scope, bill.soldAt.slice(0, 10))) sums.set(bill.storeId, (sums.get(bill.storeId) ?? 0) + credited(bill));
  const own = sums.get(scope.storeId);
  return own === undefined ? 0 : [...sums.values()].filter((sum) => sum > own).length + 1;
}

export interface DaySales {
  date: string;
  amount: number;
  pieces: number;
  /** Of the day's target. */
  percent: number;
}

/** The days of the period that have begun, the latest first. */
export function salesByDay(db: Database, scope: Scope, bills: Bill[]): DaySales[] {
  const { storeId, clerkId, begin, end } = scope;
  const sales = groupBy(salesIn(scope, bills), ({ soldAt }) => soldAt.slice(0, 10));
  const targets = new Map<string, number>();
  for (const row of db.targets)
    if (row.storeId === storeId && row.clerkId === clerkId && isWithin(scope, row.day)) targets.set(row.day, row.amount);
  const days: DaySales[] = [];
  for (let ago = 0; day(-ago) >= begin; ago++) {
    const date = day(-ago);
    if (date > end) continue;
    const sold = sumOf(sales.get(date) ?? [], clerkId);
    days.push({ date, ...sold, percent: percentOf(sold.amount, targets.get(date) ?? 0) });
  }
  return days;
}
