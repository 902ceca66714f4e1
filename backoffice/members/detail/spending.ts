/*
 * Turns a member's bills into rows by period and into shares by class, colour or size. Periods are
 * matched as text at the start of soldAt, so one set of helpers serves years and months alike. The
 * functions hold no state, but those that depend on the current date read the clock at each call.
 */
import type { Bill, BillLine } from '../../cashier/tables/selling';
import { figures, round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { dayText } from '../../server/days';
import { byId } from '../../server/lookup';

export const thisYear = (): number => new Date().getFullYear();

/** The bills of a year, "2025", or of a month, "2025-03". */
export const billsIn = (bills: Bill[], period: string | number): Bill[] =>
  bills.filter(({ soldAt }) => soldAt.startsWith(`${period}`));

/**
 * The field year carries the period exactly as given, be it 2025 or "2025-03". Callers that need
 * another label overwrite it.
 */
export const spendingRow = (bills: Bill[], period: string | number) => ({
  year: period,
  history_sale_sum: figures(billsIn(bills, period)).amount,
});

/**
 * Both ends are included. A range that ends before it starts gives an empty list, and a longer one
 * is cut to its first 50 years, so 1900 to 2025 stops at 1949.
 */
export const yearsFrom = (first: number, last: number): number[] =>
  Array.from({ length: Math.min(50, last - first + 1) }, (_, at) => first + at);

/** The last months as "2025-03". The current month comes last. */
export const lastMonths = (count: number): string[] =>
  Array.from({ length: count }, (_, at) => dayText(new Date(thisYear(), new Date().getMonth() - count + 1 + at)).slice(0, 7));

/** The months of a year that have begun. */
export const monthsOf = (year: number): string[] =>
  Array.from({ length: year === thisYear() ? new Date().getMonth() + 1 : 12 }, (_, at) =>
    dayText(new Date(year, at)).slice(0, 7),
  );

/**
 * In March 2025 the rows run from April 2024 to March 2025, as Date carries negative months into
 * the previous year. The label must follow the spread to replace "2025-03" with "3月".
 */
export const lastMonthsRows = (bills: Bill[]) =>
  lastMonths(12).map((month) => ({ ...spendingRow(bills, month), year: `${Number(month.slice(5))}月` }));

export function salesRow(bills: Bill[]) {
  const { amount, bills: count, items, avgRate, avgBill, itemsPerBill } = figures(bills);
  return { bill_fsums: amount, buy_num: count, sale_num: items, avg_discount: avgRate, kdj: avgBill, ldv: itemsPerBill };
}

/**
 * Anything with a skuId will do, including stock rows. A sku that isn't in the database makes this
 * throw.
 */
export const styleOf = (db: Database, { skuId }: Pick<BillLine, 'skuId'>) => byId(db.styles, byId(db.skus, skuId)!.styleId)!;

/** How many pieces of each class ("0"), colour ("1") or size ("2") the member has kept, the largest number first. */
export function structure(db: Database, lines: BillLine[], by: string) {
  // Pieces are counted by name, so two codes with the same name merge. Any value of by other than
  // "1" or "2" means class.
  const nameOf = (line: BillLine): string => {
    const { colorId, sizeId } = byId(db.skus, line.skuId)!;
    if (by === '1') return byId(db.colors, colorId)!.name;
    if (by === '2') return byId(db.sizes, sizeId)!.name;
    return db.styleClasses.find(({ code }) => code === styleOf(db, line).classCode)!.name;
  };
  const pieces = new Map<string, number>();
  for (const line of lines) pieces.set(nameOf(line), (pieces.get(nameOf(line)) ?? 0) + line.quantity);
  // Names whose sum is zero or less go before the total is taken. The divisor is therefore
  // positive whenever a row exists, and 3 and 1 pieces give 75 and 25.
  const kept = [...pieces].filter(([, count]) => count > 0).sort(([, a], [, b]) => b - a);
  const all = kept.reduce((sum, [, count]) => sum + count, 0);
  return kept.map(([name, subNums]) => ({ name, subNums, proportion: round((subNums * 100) / all) }));
}
