import { askedStore } from '../../stores/staff';
import type { User } from '../../clerks/tables/people';
import type { Database } from '../../server/database';
import { day, now } from '../../server/days';
import { type Ask, Refusal } from '../../server/service';
import { enteredIn } from '../../store_ops/entries/counting';
import { manages } from './reading';
import type { StoreReport } from './tables/storeReports';

/** Only a store's manager may write and share the store's reports. */
export function refuseOthers(user: User, storeId: string): void {
  if (!manages(user, storeId)) throw new Refusal('只有店长可以发送店铺日报');
}

/** How many customers came into a store on a day, and how many tried something on. */
export function trafficOf(db: Database, storeId: string, date: string) {
  const isMeant = (one: { storeId: string; at: string }) => one.storeId === storeId && one.at.startsWith(date);
  return { entered: enteredIn(db.entries.filter(isMeant)), fittings: db.fittings.filter(isMeant).length };
}

/** Adds the report of a store's day. Two pages can write it, but there is only one report a day, and it can't be replaced. */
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
