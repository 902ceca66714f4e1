import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { dayText } from '../../server/days';
import { Refusal } from '../../server/service';
import type { Target } from '../tables/targets';

export const daysFrom = (begin: string, end: string): string[] => {
  const days: string[] = [];
  for (const date = new Date(`${begin}T00:00`); dayText(date) <= end; date.setDate(date.getDate() + 1)) days.push(dayText(date));
  return days;
};

/** Divides a sum into whole yuan. The last part gets the remainder. */
function share(sum: number, among: number): number[] {
  const each = Math.floor(sum / among);
  return Array.from({ length: among }, (_, at) => (at < among - 1 ? each : round(sum - each * (among - 1))));
}

export function setTarget(db: Database, { storeId, clerkId, day, amount }: Target): void {
  if (!(amount >= 0)) throw new Refusal('指标不能小于0');
  const found = db.targets.find((row) => row.day === day && row.storeId === storeId && row.clerkId === clerkId);
  if (found) found.amount = amount;
  else db.targets.push({ storeId, clerkId, day, amount });
}

/** Divides a sum between these clerks (or gives it to the store itself, as ""), and over the days from the first to the last. */
export function spread(db: Database, storeId: string, clerkIds: string[], [begin, end]: [string, string], sum: number): void {
  const days = daysFrom(begin, end);
  if (!days.length) throw new Refusal('日期不正确');
  if (!(sum >= 0)) throw new Refusal('指标不能小于0');
  const sums = share(sum, clerkIds.length);
  clerkIds.forEach((clerkId, at) =>
    share(sums[at]!, days.length).forEach((amount, nth) => setTarget(db, { storeId, clerkId, day: days[nth]!, amount })),
  );
}
