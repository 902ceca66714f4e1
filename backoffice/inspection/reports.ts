import { now } from '../server/days';
import { byId } from '../server/lookup';
import { type Ask, Refusal } from '../server/service';
import { hasTask, rectificationOf } from './rectification/state';
import type { InspectionReport } from './tables/inspections';

/** The inspection report that the call names. */
export function askedReport(ask: Ask): InspectionReport {
  const report = byId(ask.db.inspectionReports, ask.text('report_id'));
  if (!report) throw new Refusal('巡店报告不存在');
  return report;
}

/** The report that a call changes. Only its inspector may change it, and only until it is handed in. */
export function openReport(ask: Ask): InspectionReport {
  const report = askedReport(ask);
  if (report.userId !== ask.user.id) throw new Refusal('只能修改自己的巡店报告');
  if (report.state === '1') throw new Refusal('巡店报告已提交，不能修改');
  return report;
}

/** The report of the caller's current visit to a store. If there is none, a new one is begun. */
export function reportUnderWay({ db, user }: Ask, storeId: string, planId: string): InspectionReport {
  const found = db.inspectionReports.find(
    (one) => one.userId === user.id && one.storeId === storeId && one.planId === planId && one.state !== '1',
  );
  if (found) return found;
  const visit = { arrivedAt: '', leftAt: '', state: '', rectifyBy: '', reviewScore: 0 };
  const report = { id: db.newId(), planId, storeId, userId: user.id, date: now(), ...visit };
  db.inspectionReports.push(report);
  return report;
}

/** Removes all results from a report. The visit itself goes on. */
export function emptyReport({ db }: Ask, report: InspectionReport): void {
  db.itemResults = db.itemResults.filter(({ reportId }) => reportId !== report.id);
  report.state = '';
}

/** Only its inspector may delete a report, and only until the store has begun to mend the problems in it. */
export function deleteReport(ask: Ask): void {
  const { db, user } = ask;
  const report = askedReport(ask);
  if (report.userId !== user.id) throw new Refusal('只能删除自己的巡店报告');
  const hasBegun = db.rectifyRecords.some(({ reportId }) => reportId === report.id);
  if (hasTask(report) && (hasBegun || rectificationOf(db, report.id).state !== '0'))
    throw new Refusal('店铺已开始整改，不能删除');
  emptyReport(ask, report);
  db.rectifications = db.rectifications.filter(({ id }) => id !== report.id);
  db.inspectionReports.splice(db.inspectionReports.indexOf(report), 1);
}
