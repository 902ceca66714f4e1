/*
 * Answers two tables of a store's clerks, one with their overall sales and one with their large
 * bills. `clerkTable` does the work for both: it collects the settled bills of the period, hands
 * each clerk's bills to the given row function, then filters, sorts and pages the rows. The same
 * row function, called without a clerk, makes the summary.
 */
import { askedStore } from '../../../stores/staff';
import type { Bill } from '../../../cashier/tables/selling';
import { isLarge } from '../../../orders/sales';
import { credited, figures, round, salesAmong } from '../../../reports/figures';
import type { Database } from '../../../server/database';
import { type Ask, service } from '../../../server/service';
import { completion } from '../../../tasks/tables/targets';

const clerkSale = 'mira-service-mobile/api/mobile/clerksale';

const amountOf = (bills: Bill[], clerkId?: string) => round(bills.reduce((sum, bill) => sum + credited(bill, clerkId), 0));
/**
 * A part of 2 in 8 gives 25. An empty whole gives 0 instead of a division by zero.
 */
const percent = (part: number, of: number) => (of ? round((part * 100) / of) : 0);

function salesRow(bills: Bill[], clerkId?: string) {
  // The names cross over here: the number of bills goes out as BUY_NUM, while BILL_NUM carries the
  // number of items.
  const { amount, bills: count, items, avgBill, itemsPerBill } = figures(bills, clerkId);
  return { BILL_FSUMS: amount, BUY_NUM: count, BILL_NUM: items, KDJ: avgBill, KDNUM: itemsPerBill };
}

/** The large bills, and their share of all sales. */
function largeRow(bills: Bill[], clerkId: string | undefined, db: Database) {
  // Both shares are measured against the same `bills` that were passed in, so a clerk's row shows
  // the part of her own sales, and the summary that of the store's.
  const large = bills.filter((bill) => isLarge(db, bill));
  const count = salesAmong(large).length;
  const amount = amountOf(large, clerkId);
  return {
    NUMS: count,
    BILL_FSUMS: amount,
    NUMSCALE: percent(count, salesAmong(bills).length),
    FSUMSSCALE: percent(amount, amountOf(bills, clerkId)),
  };
}

/** Green for a clerk who has reached the period's target, red for one who has reached less than half of it. */
function markOf({ db, period }: Ask, storeId: string, clerkId: string): string {
  const { target, percent: reached } = completion(db, storeId, clerkId, period.begin, period.end);
  // White covers clerks without a target and those from 50 up to just under 100 percent. Exactly
  // 50 is therefore still white, and exactly 100 is green.
  if (!target || (reached >= 50 && reached < 100)) return '#FFFFFF';
  return reached < 50 ? '#C42B2B' : '#0A7447';
}

function clerkTable<Row extends Record<string, number>>(
  ask: Ask,
  rowOf: (bills: Bill[], clerkId: string | undefined, db: Database) => Row,
  columns: (keyof Row)[],
) {
  const { db, text } = ask;
  const storeId = askedStore(ask).id;
  const bills = db.bills.filter((bill) => bill.storeId === storeId && bill.state === 'settled' && ask.during(bill.soldAt));
  // A bill shared by two clerks is in the list of both, so the bill counts of the rows can add up
  // to more than the summary.
  const servedBy = (clerkId: string) => bills.filter(({ clerkShares }) => clerkShares.some((share) => share.clerkId === clerkId));
  // `orderColumn` counts from 1, so "2" picks the second of `columns`. Zero, text or a number past
  // the end falls back to the first.
  const column = columns[Number(text('orderColumn')) - 1] ?? columns[0]!;
  // In this service, `orderType` 0 means that the largest value comes first.
  const direction = text('orderType') === '0' ? -1 : 1;

  // "-2" for `saleState` keeps every row, "1" those with some figure other than zero, and other
  // values those with nothing but zeros. The target's colour is worked out last, only for rows
  // that remain.
  const rows = db.users
    .map((user) => ({ user, sales: servedBy(user.id) }))
    // Clerks who have left are listed if they have sales in the period.
    .filter(({ user, sales }) => sales.length || (user.storeId === storeId && user.enabled && !user.hasLeft))
    .map(({ user, sales }) => ({ user, row: rowOf(sales, user.id, db) }))
    .filter(({ row }) => text('saleState') === '-2' || Object.values(row).some(Boolean) === (text('saleState') === '1'))
    .sort((one, other) => (one.row[column]! - other.row[column]!) * direction)
    .map(({ user, row }) => ({ USER_ID: user.id, USER_NAME: user.name, ...row, mark_color: markOf(ask, storeId, user.id) }));
  // The summary comes from the store's bills rather than from adding up rows. For `saleState` "0"
  // it gets no bills, to match a table of clerks without sales.
  return { ...ask.page(rows), summary: rowOf(text('saleState') === '0' ? [] : bills, undefined, db) };
}

const takes = {
  form: 'microservice',
  keys: 'pageIndex pageSize orderColumn orderType depotId date saleState',
} as const;

// The order of these names is part of the call's meaning, as `orderColumn` refers to them by
// position.
service(`${clerkSale}/clerksale`, takes, (ask) =>
  clerkTable(ask, salesRow, ['BILL_FSUMS', 'BUY_NUM', 'BILL_NUM', 'KDJ', 'KDNUM']),
);
service(`${clerkSale}/tenthousand`, takes, (ask) => clerkTable(ask, largeRow, ['BILL_FSUMS', 'NUMS', 'FSUMSSCALE', 'NUMSCALE']));
