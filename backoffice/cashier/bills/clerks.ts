import type { Database } from '../../server/database';
import { costOf, credited } from '../../reports/figures';
import { byId } from '../../server/lookup';
import type { Bill, BillLine, ClerkShare } from '../tables/selling';
import { Refusal } from '../../server/service';

/** Who can be credited with sales of a store: its own people, and those who help out there. */
export const storeClerks = (db: Database, storeId: string) =>
  db.users.filter(
    (user) =>
      (user.storeId === storeId || user.helpsInStoreIds.includes(storeId)) &&
      user.enabled &&
      !user.hasLeft &&
      user.roleIds.length > 0,
  );

/** The shares that a page sends. Together they make the whole. */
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

/** Whom the sale is credited to: the bill's clerks, else those of its lines by what they sold, else who submits it. */
export function creditedShares(bill: Bill, userId: string): ClerkShare[] {
  if (bill.clerkShares.length) return bill.clerkShares;
  return inPercent(
    bill.lines.map((line) => ({
      amount: Math.abs(costOf(line)),
      shares: line.clerkShares ?? [{ clerkId: line.clerkId || userId, percent: 100 }],
    })),
  );
}

/** Four decimals, so that nobody gains or loses a cent by them. The first clerk takes what can't be divided. */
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
 * Who was credited with the goods of a bill that come back, and gives that up. What came out of an exchange was paid for with
 * the goods before it, too: their sellers have their part in it.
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
  // Unless clerks were chosen for the bill as a whole, each has her own goods on it.
  if (JSON.stringify(byLines(bill.lines)) !== JSON.stringify(bill.clerkShares)) return bill.clerkShares;
  return byLines(back.map(({ soldLineId, quantity }) => ({ ...bill.lines.find(({ id }) => id === soldLineId)!, quantity })));
}
