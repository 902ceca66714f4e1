import type { Database } from '../../server/database';
import { costOf, credited } from '../../reports/figures';
import { byId } from '../../server/lookup';
import type { Bill, BillLine, ClerkShare } from '../tables/selling';
import { Refusal } from '../../server/service';

/** The clerks who can be credited with a store's sales: its own clerks, and those of other stores who help out there. */
export const storeClerks = (db: Database, storeId: string) =>
  db.users.filter(
    (user) =>
      (user.storeId === storeId || user.helpsInStoreIds.includes(storeId)) &&
      user.enabled &&
      !user.hasLeft &&
      user.roleIds.length > 0,
  );

/** The clerks' shares that a page sends. Together they must make 100%. */
export function readShares(db: Database, sent: unknown): ClerkShare[] {
  const shares = (Array.isArray(sent) ? sent : []).map(({ clerk_id, sale_percent }) => ({
    clerkId: String(clerk_id),
    percent: Number(sale_percent),
  }));
  if (!shares.length || !shares.every(({ clerkId, percent }) => byId(db.users, clerkId) && percent >= 0))
    throw new Refusal('营业员不正确');
  if (Math.abs(shares.reduce((sum, { percent }) => sum + percent, 0) - 100) > 0.001)
    throw new Refusal('营业员业绩占比之和必须为100%');
  return shares;
}

/**
 * The clerks who are credited with a sale: those of the bill, else those of its lines in proportion to the prices. A line without
 * a clerk counts for the user who submits the bill.
 */
export function creditedShares(bill: Bill, userId: string): ClerkShare[] {
  if (bill.clerkShares.length) return bill.clerkShares;
  return inPercent(
    bill.lines.map((line) => ({
      amount: Math.abs(costOf(line)),
      shares: line.clerkShares ?? [{ clerkId: line.clerkId || userId, percent: 100 }],
    })),
  );
}

/** Percentages with four decimals, so that rounding costs no clerk a cent. The first clerk gets the remainder. */
function inPercent(parts: { amount: number; shares: ClerkShare[] }[]): ClerkShare[] {
  const sums = new Map<string, number>();
  for (const { amount, shares } of parts)
    for (const { clerkId, percent } of shares) sums.set(clerkId, (sums.get(clerkId) ?? 0) + amount * percent);
  const earned = [...sums].filter(([, sum]) => sum > 0);
  const all = earned.reduce((total, [, sum]) => total + sum, 0);
  const fine = (percent: number) => Math.round(percent * 10_000) / 10_000;
  const others = earned.slice(1).map(([clerkId, sum]) => ({ clerkId, percent: fine((sum * 100) / all) }));
  const percent = fine(100 - others.reduce((sum, share) => sum + share.percent, 0));
  return [{ clerkId: (earned[0] ?? [...sums][0]!)[0], percent }, ...others];
}

/**
 * The clerks who lose credit when goods of a bill come back. Goods from an exchange were partly paid for with the goods given
 * back for them, so the clerks who sold those lose their part too.
 */
export function sharesToReturn(db: Database, bill: Bill, back: BillLine[]): ClerkShare[] {
  const sold = byId(db.bills, bill.soldBillId ?? '');
  if (sold) {
    const former = bill.lines.filter(({ soldLineId }) => soldLineId);
    const worth = former.reduce((sum, line) => sum - costOf(line), 0);
    return inPercent([
      { amount: worth, shares: sharesToReturn(db, sold, former) },
      { amount: credited(bill), shares: bill.clerkShares },
    ]);
  }
  const byLines = (lines: BillLine[]) => creditedShares({ ...bill, lines, clerkShares: [] }, bill.cashierId ?? '');
  // If clerks were chosen for the bill as a whole, these lose the credit. Otherwise each clerk loses it for the goods that she
  // sold.
  if (JSON.stringify(byLines(bill.lines)) !== JSON.stringify(bill.clerkShares)) return bill.clerkShares;
  return byLines(back.map(({ soldLineId, quantity }) => ({ ...bill.lines.find(({ id }) => id === soldLineId)!, quantity })));
}
