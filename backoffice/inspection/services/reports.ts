/*
 * Serves saved inspection reports: the caller's own by day, one in detail, and a history that can
 * span stores, and it passes deletions on. Reports are picked by `own`, `askedReport` or
 * `reportHistory` and then go through `reportRow`, so scores are worked out alike on each page.
 * The history merges them with the rows of `questionHistory` before it sorts and pages.
 */
import { maySee } from '../../stores/staff';
import { byId } from '../../server/lookup';
import { pageOf } from '../../server/paging';
import { type Ask, service } from '../../server/service';
import { deleteQuestion, questionHistory } from '../questions/history';
import { askedReport, deleteReport } from '../reports';
import { groupRows, itemsOf, reportRow, resultsOf, stateNames, stateOf } from '../rows';
import type { InspectionReport } from '../tables/inspections';
import { keysOf } from '../whose';

const inspection = 'MiraBrelService.checkDepot';
const patrol = 'MiraBrelService.patrol';

/** The caller's reports and drafts of the asked days. */
const own = ({ db, user }: Ask, isOn: (day: string) => boolean): InspectionReport[] =>
  db.inspectionReports.filter(({ userId, state, date }) => userId === user.id && state !== '' && isOn(date.slice(0, 10)));

service(
  `${inspection}.QueryMyCheckRecordService`,
  { form: 'invoke', keys: 'user_id begin_time end_time', period: ['begin_time', 'end_time'] },
  (ask) => {
    const reports = own(ask, ask.during);
    // Both sets remove duplicates: two visits to one store on the same day give one date and a
    // `deport_count` of 1, but a `report_count` of 2.
    return {
      dateList: [...new Set(reports.map(({ date }) => date.slice(0, 10)))],
      reportCount: { deport_count: new Set(reports.map(({ storeId }) => storeId)).size, report_count: reports.length },
    };
  },
);

service(`${inspection}.QueryReportByDateService`, { form: 'invoke', keys: 'user_id date_time' }, (ask) =>
  own(ask, (day) => day === ask.text('date_time')).map((report) => reportRow(ask.db, report)),
);

service(
  `${inspection}.QueryCheckDepotReportDetailService`,
  { form: 'invoke', ...keysOf('report_id', 'report_id plan_id') },
  (ask) => {
    const report = askedReport(ask);
    // Results "0", "2" and "3" all count, so an item stays in `rechCount` after the store has
    // mended it. Items without a result don't count.
    const toMend = resultsOf(ask.db, report.id).filter(({ result }) => result !== '1');
    return {
      reportData: {
        ...reportRow(ask.db, report),
        REPORT_DATE: report.date,
        IN_DATE: report.arrivedAt,
        OUT_DATE: report.leftAt,
        rechCount: toMend.length,
        IS_RECH: report.rectifyBy ? '1' : '0',
        RECH_FINISH_DATE: report.rectifyBy,
      },
      reportItemsData: groupRows(ask.db, report),
    };
  },
);

/**
 * The inspection reports that a history asks for. "-2" stands for any value. A history of one item asks only for problems without
 * a plan.
 */
function reportHistory(ask: Ask) {
  const { db, text } = ask;
  const fits = (name: string, value: string) => ['', '-2', value].includes(text(name));
  // With '' as its value, `fits` accepts only "" and "-2" for the item. A history of one item thus
  // gets no reports, and its rows can come only from `questionHistory`.
  if (text('if_all') === '2' || !fits('ch_item_id', '')) return [];
  return db.inspectionReports.flatMap((report) => {
    // The filter compares this derived state, from "1" to "4", and not `report.state`, which only
    // tells unsaved, draft and handed in apart. A draft without a task therefore fits "4".
    const state = stateOf(db, report);
    const plan = byId(db.inspectionPlans, report.planId)!;
    const isFound =
      report.state !== '' &&
      fits('department_id', report.storeId) &&
      maySee(ask, report.storeId) &&
      fits('plan_id', plan.id) &&
      fits('state_value', state) &&
      ask.during(report.date) &&
      ask.matches(plan.title, plan.remark, byId(db.users, report.userId)!.name);
    // An empty array adds nothing to the result of `flatMap`, which leaves the report out.
    if (!isFound) return [];
    // The rate is taken out of the row so that it can go back with a percent sign: 87.5 becomes
    // "87.5%". The other fields of `reportRow` keep their capitals beside the added ones in small
    // letters.
    const { SCORE_RATE, ...row } = reportRow(db, report);
    return {
      ...row,
      SCORE_RATE: `${SCORE_RATE}%`,
      check_date: report.date,
      checked_num: resultsOf(db, report.id).length,
      plan_num: itemsOf(db, plan.id).length,
      state: report.state,
      state_value: stateNames[state],
      rech_count: String(db.rectifyRecords.filter(({ reportId }) => reportId === report.id).length),
    };
  });
}

service(
  `${patrol}.PageQueryCheckHistoryByDepotService`,
  {
    form: 'invoke',
    ...keysOf('pageIndex pageSize beg_date end_date state_value ch_item_id plan_id department_id if_all search'),
  },
  (ask) => {
    const store = byId(ask.db.stores, ask.text('department_id'));
    // Sorting has to come after the merge and before the paging, or a page would not hold the
    // newest rows of both kinds. Both kinds need a `check_date` in the same text format for this
    // comparison.
    const found = [...reportHistory(ask), ...questionHistory(ask)].sort((a, b) => b.check_date.localeCompare(a.check_date));
    // Without a single asked store there is nobody to contact, and `department` stays empty.
    const department = store && {
      DEPARTMENT_NAME: store.name,
      DEPARTMENT_CONTACT: store.contact,
      DEPARTMENT_MOBILE: store.mobile,
    };
    return { ...pageOf(ask, found, (row) => row), department };
  },
);

// Only "1" deletes a report; any other type, an empty one included, is handled as a question.
service(`${patrol}.DeletePatrolHistoryService`, { form: 'invoke', ...keysOf('delete_type report_id question_id') }, (ask) =>
  ask.text('delete_type') === '1' ? deleteReport(ask) : deleteQuestion(ask),
);

// Runs the same function as delete type "1" above, so a change to `deleteReport` affects both
// calls.
service(
  'mira-service-mobile/api/mobile/checkdepot/delete/report',
  { form: 'microservice', ...keysOf('report_id') },
  deleteReport,
);
