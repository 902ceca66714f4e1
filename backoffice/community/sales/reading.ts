// Everybody may read a daily report once it is shared. Before that, only the store's manager may.
import { isManager } from '../../stores/staff';
import type { User } from '../../clerks/tables/people';
import { billsOf, soldBy } from '../../goods/queries/book';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Caller } from '../../server/rights';
import { type Ask, Refusal } from '../../server/service';
import type { StoreReport } from './tables/storeReports';

export const manages = (user: User, storeId: string): boolean => isManager(user) && user.storeId === storeId;

export const mayRead = (user: User, { shared, storeId }: StoreReport): boolean => shared || manages(user, storeId);

export function isReportFor({ db, user }: Caller, id: string): boolean {
  const report = byId(db.storeReports, id);
  return !report || mayRead(user, report);
}

/** The daily report that a call names by `id` or `rpt_id`. */
export function reportAsked({ db, text }: Ask): StoreReport {
  const report = byId(db.storeReports, text('id', 'rpt_id'));
  if (!report) throw new Refusal('日报不存在');
  return report;
}

/** The styles that a store has sold on a day with their pictures, the best-selling first. */
export function stylesSold(db: Database, storeId: string, date: string) {
  const sold = soldBy(
    db,
    billsOf(db, [byId(db.stores, storeId)!], (time) => time.startsWith(date)),
  );
  return db.styleColors
    .map(({ id, picture }) => ({ picture, pieces: sold(id).pieces }))
    .filter(({ pieces }) => pieces > 0)
    .sort((one, other) => other.pieces - one.pieces);
}
