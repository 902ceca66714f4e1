/*
 * Supplies the users and parameters with which three rectification pages open on demo data. Fixed
 * parameters are plain objects; those that need a task are functions of the records, so its ids
 * are looked up only when a caller passes the records in. These functions share one search, which
 * picks a report by its rectification state.
 */
import { groupRows } from '../../../backoffice/inspection/rows';
import type { Openings, Records } from '../../../tools/tour';

const store = 'manager';
const auditor = 'supervisor';

/** A task of the demo store in this state, with its first item. */
function taskIn(db: Records, state: string) {
  // A report without a rectification record counts as state '0'.
  const stateOf = (id: string) => db.rectifications.find((one) => one.id === id)?.state ?? '0';
  const report = db.inspectionReports.find(
    (one) => one.storeId === '101' && one.rectifyBy && one.state === '1' && stateOf(one.id) === state,
  )!;
  // Only the first group is used, and its first item below. If there is no group, the
  // destructuring throws, so the demo records need a fitting report for each state asked for.
  const [{ result_data }] = groupRows(db, report, (found) => Boolean(found && found.result !== '1'));
  return { report_id: report.id, depot_id: '101', info: { result: state }, item_info: result_data[0] };
}

const detail = (state: string, check_type: string) => (db: Records) => {
  const { report_id, depot_id } = taskIn(db, state);
  return { report_id, depot_id, check_type, query_type: state };
};

const item = (state: string, check_type: string) => (db: Records) => {
  const { item_info, ...task } = taskIn(db, state);
  return { ...task, item_info, plan_detail_id: item_info.PLAN_DETAIL_ID, check_type };
};

export const openings: Openings = {
  'html/check_depot/recheck_list': [
    { title: '计划巡店整改', user: store, params: { check_type: '0' } },
    { name: 'auditor', title: '计划巡店整改审核', user: auditor, params: { check_type: '1' } },
  ],
  'html/check_depot/recheck_detail': [
    { title: '整改任务详情', user: store, params: detail('0', '0'), taps: ['.ch-type-item .row'] },
    { name: 'auditor', title: '整改任务详情', user: auditor, params: detail('2', '1') },
  ],
  'html/check_depot/recheck_record': [
    { title: '添加整改内容', user: store, params: item('0', '0') },
    { name: 'judge', title: '整改记录', user: auditor, params: item('2', '1') },
    { name: 'done', title: '整改记录', user: store, params: item('1', '3') },
  ],
};
