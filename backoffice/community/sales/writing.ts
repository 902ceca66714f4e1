import { askedStore } from '../../stores/staff';
import type { User } from '../../clerks/tables/people';
import type { Database } from '../../server/database';
import { day, now } from '../../server/days';
import { type Ask, Refusal } from '../../server/service';
import { enteredIn } from '../../store_ops/entries/counting';
import { manages } from './reading';
import type { StoreReport } from './tables/storeReports';

/** A store's manager alone writes and shares its reports. */
export function refuseOthers(user: User, storeId: string): void {
  if (!manages(user, storeId)) throw new Refusal('只有店长可以发送店铺日报');
}

/** Who came into a store on a day and who tried something on, as it was counted there. */
export function trafficOf(db: Database, storeId: string, date: string) {
  const isMeant = (one: { storeId: string; at: string }) => one.storeId === storeId && one.at.startsWith(date);
  return { entered: enteredIn(db.entries.filter(isMeant)), fittings: db.fittings.filter(isMeant).length };
}

/** The report of a store's day, whichever page it was written on: there is one a day, and nobody writes over it. */
export function addReport(ask: Ask, date: string, told: Pick<StoreReport, 'summary'> & Partial<StoreReport>): StoreReport {
  const { db, user } = ask;
  const { id: storeId } = askedStore(ask);
  refuseOthers(user, storeId);
  if (!/^\d{4}-\d\d-\d\d$/.test(date) || date > day()) throw new Refusal('日期不正确');
  if (db.storeReports.some((report) => report.storeId === storeId && report.date === date))
    throw new Refusal('当天的日报已经发送过了');
  const { entered, fittings } = trafficOf(db, storeId, date);
  const report: StoreReport = {
    id: db.newId(),
    storeId,
    date,
    createdBy: user.id,
    createdAt: now(),
    entered: String(entered),
    fittings: String(fittings),
    ranking: '',
    rivals: [],
    shared: false,
    ...told,
  };
  db.storeReports.push(report);
  return report;
}
