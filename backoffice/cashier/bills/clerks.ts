import type { Database } from '../../server/database';
import { round } from '../../reports/figures';
import { byId } from '../../server/lookup';
import type { Bill, ClerkShare } from '../tables/selling';
import { Refusal } from '../../server/service';

/** Who can be credited with sales of a store. */
export const storeClerks = (db: Database, storeId: string) =>
  db.users.filter((user) => user.storeId === storeId && user.enabled && !user.hasLeft && user.roleIds.length > 0);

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
  const sold = new Map<string, number>();
  let all = 0;
  for (const { quantity, price, clerkId, clerkShares } of bill.lines) {
    const amount = Math.abs(quantity * price);
    all += amount;
    for (const share of clerkShares ?? [{ clerkId: clerkId || userId, percent: 100 }]) {
      sold.set(share.clerkId, (sold.get(share.clerkId) ?? 0) + amount * share.percent);
    }
  }
  if (!all || sold.size < 2) return [{ clerkId: [...sold.keys()][0] ?? userId, percent: 100 }];
  const [first, ...others] = [...sold].map(([clerkId, part]) => ({ clerkId, percent: round(part / all) }));
  return [{ ...first!, percent: round(100 - others.reduce((sum, { percent }) => sum + percent, 0)) }, ...others];
}
