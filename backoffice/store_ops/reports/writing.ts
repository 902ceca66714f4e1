import type { Bill } from '../../cashier/tables/selling';
import { credited, kept, salesAmong } from '../../reports/figures';
import type { Database } from '../../server/database';

/** Writes the first part of a clerk's report, with the figures that the server has of her day. */
export function reportWriter(db: Database): (userId: string, date: string) => string {
  const days = new Map<string, { bills: Bill[]; entered: number }>();
  const dayOf = (userId: string, time: string) => {
    const key = `${userId} ${time.slice(0, 10)}`;
    if (!days.has(key)) days.set(key, { bills: [], entered: 0 });
    return days.get(key)!;
  };
  for (const bill of db.bills) for (const { clerkId } of bill.clerkShares) dayOf(clerkId, bill.soldAt).bills.push(bill);
  for (const { clerkId, at, count } of db.entries) dayOf(clerkId, at).entered += count;

  return (userId, date) => {
    const { bills, entered } = dayOf(userId, date);
    const sold = bills.reduce((sum, bill) => sum + credited(bill, userId), 0);
    // The pieces of a shared sale count in full for each of its clerks.
    const items = kept(bills).reduce((sum, { lines }) => lines.reduce((all, { quantity }) => all + quantity, sum), 0);
    return [
      `销售金额：${Math.round(sold)}元`,
      `销售单数：${salesAmong(bills).length}单，${items}件`,
      `接待进店：${entered}人`,
    ].join('\n');
  };
}
