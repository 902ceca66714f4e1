import { received } from '../cashier/bills/split';
import type { Database } from '../server/database';
import type { PointsChange } from './tables/points';

/** Every change of a member's points, the newest first. Sales are read from the bills, so one just settled is among them. */
export function pointsRecord(db: Database, memberId: string): PointsChange[] {
  // The bills of walk-in customers have an empty member id.
  if (!memberId) return [];
  const ofSales = db.bills
    .filter((bill) => bill.memberId === memberId && bill.state === 'settled' && !bill.noPoints)
    .sort((a, b) => b.soldAt.localeCompare(a.soldAt))
    .map((bill) => {
      const points = Math.trunc(received(bill));
      const reason = points < 0 ? '退货扣减' : '消费积分';
      return { id: bill.id, memberId, storeId: bill.storeId, billId: bill.id, points, date: bill.soldAt.slice(0, 10), reason };
    });
  const others = db.pointsChanges.filter((change) => change.memberId === memberId).reverse();
  return [...others, ...ofSales].sort((a, b) => b.date.localeCompare(a.date));
}
