import { received } from '../cashier/bills/split';
import type { Member } from '../members/tables/members';
import type { Database } from '../server/database';
import { day, dayText } from '../server/days';
import type { PointsChange } from './tables/points';

/** All changes of a member's points, the newest first. Points from sales are read from the bills, so they are up to date. */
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

/** The points that a member got in the previous season. */
export function pointsLastSeason(db: Database, memberId: string): number {
  const today = new Date();
  const [begin, end] = [-3, 0].map((months) =>
    dayText(new Date(today.getFullYear(), Math.floor(today.getMonth() / 3) * 3 + months, 1)),
  );
  return pointsRecord(db, memberId)
    .filter(({ points, date }) => points > 0 && date >= begin! && date < end!)
    .reduce((sum, { points }) => sum + points, 0);
}

/** Gives a member points without a sale, or takes them when `points` is below 0. */
export function changePoints(db: Database, member: Member, storeId: string, points: number, reason: string): void {
  member.points += points;
  db.pointsChanges.push({ id: db.newId(), memberId: member.id, storeId, billId: '', points, date: day(), reason });
}
