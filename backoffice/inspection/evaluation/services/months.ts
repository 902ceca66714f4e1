/*
 * Answers calls that look back at visits: a single report, the reports of a store or an inspector
 * in a month, and the staff who clocked in a store on a day. Reports come through `askedReport`
 * and `reportsOf`, so logs still under way don't appear.
 */
import { askedStore, maySee, personRow } from '../../../stores/staff';
import { clockOf, countsRow, workOf } from '../../../attendance/work';
import { byId } from '../../../server/lookup';
import { service } from '../../../server/service';
import { boundUserOf } from '../../stores';
import { ofInspector } from '../../whose';
import { askedReport, evaluationRow, evaluationsOf, reportRow, reportsOf } from '../logs';

const inspection = 'keloBrelService.serviceCkdepot';

service(
  `${inspection}.VqCheckDeportDetailsQueryService`,
  { form: 'invoke', keys: 'id', whose: { id: 'evaluationLogs' } },
  (ask) => {
    const { db } = ask;
    // The list below holds just the items that were evaluated, not the full set.
    const log = askedReport(ask);
    return {
      datas: { ...reportRow(db, log), bindUser_name: boundUserOf(db, byId(db.stores, log.storeId)!) },
      list: evaluationsOf(db, log.id).map((found) => evaluationRow(db, found.itemId, found)),
    };
  },
);

/** `end_date` is any day of the asked month. */
service(`${inspection}.VqCheckDeportByTimeQueryService`, { form: 'invoke', keys: 'depot_id end_date' }, (ask) => {
  const { id } = askedStore(ask);
  // "2024-05-17" becomes "2024-05", compared with the start of the visit, not with the time of
  // handing in.
  const month = ask.text('end_date').slice(0, 7);
  return reportsOf(ask.db, (log) => log.storeId === id && log.startedAt.startsWith(month)).map((log) => reportRow(ask.db, log));
});

service(
  `${inspection}.VqCheckDeportByUserIdQueryService`,
  { form: 'invoke', keys: 'user_id end_date', whose: { user_id: ofInspector } },
  (ask) => {
    const { db, user, text } = ask;
    const month = text('end_date').slice(0, 7);
    const reports = reportsOf(db, (log) => log.userId === text('user_id') && log.startedAt.startsWith(month));
    // Callers get all their own reports, but those of another inspector only for stores that
    // `maySee` allows them.
    return reports.filter(({ userId, storeId }) => userId === user.id || maySee(ask, storeId)).map((log) => reportRow(db, log));
  },
);

/** The users who worked in a store on a day, with their figures of the month. */
service(`${inspection}.ClockCountDepotByUserQueryService`, { form: 'invoke', keys: 'department_id end_date' }, (ask) => {
  const { db } = ask;
  const { id: storeId } = askedStore(ask);
  // This needs a full date, as it is compared whole below.
  const date = ask.text('end_date');
  // The whole month is loaded because the counts in each row need it; the day is picked out
  // afterwards.
  const month = workOf(db, date.slice(0, 7), { storeId });
  const clocked = month.filter((work) => work.date === date && work.clocks.length);
  const datas = clocked.map((work) => ({
    ...personRow(byId(db.users, work.userId)!),
    ...countsRow(
      db,
      month.filter(({ userId }) => userId === work.userId),
    ),
    in_date: clockOf(work, '上班')?.at ?? '',
    out_date: clockOf(work, '下班')?.at ?? '',
  }));
  // A user with two entries on the day fills two rows but counts once.
  return { usernum: new Set(clocked.map(({ userId }) => userId)).size, datas };
});
