/*
 * Describes how each display page is opened for the tour: as which user, with which title and
 * parameters, and what is tapped afterwards. A page with several states has a list of openings,
 * told apart by `name`. Parameters that depend on data are functions of the demo records, so ids
 * are looked up and not written down. They rely on the order of the demo tasks and on reports of
 * store 101 in fitting states.
 */
import { awaitedReview } from '../../../backoffice/community/display/workflow';
import type { Openings, Records } from '../../../tools/tour';

const store = 'manager';
const auditor = 'supervisor';
const office = 'office';

/** The demo store's task at this place among the demo tasks. */
const taskAt =
  (place: number) =>
  ({ displayTasks }: Records) => {
    // Places count from 0. A place past the last task throws here.
    const { id, kind } = displayTasks[place]!;
    return { task_id: id, task_type: kind };
  };
/**
 * The opening "mended-elsewhere" shows the same task 5, but with `task_type` in place of
 * `recheck_task`.
 */
const rejected = (db: Records) => ({ task_id: taskAt(5)(db).task_id, recheck_task: 1 });

/** A report that waits for this reviewer. */
const reportFor = (reviewType: '0' | '1') => (db: Records) => {
  // Takes the first match. If no report of the store waits for this review, the next line throws.
  const report = db.displayReports.find((one) => one.storeId === '101' && awaitedReview(one) === reviewType)!;
  return { task_id: report.taskId, report_id: report.id, department_id: '101', reviewType };
};

const log = (db: Records) => {
  const report = db.displayReports.find(({ storeId, rounds }) => storeId === '101' && rounds.length > 1)!;
  return { report_id: report.id, item_id: report.items.at(-1)!.itemId, item_name: '橱窗陈列', item_index: 1 };
};

/**
 * Takes a number, unlike `reportFor`, which compares strings strictly. The state follows from it:
 * 0 gives 2, and 1 gives 3.
 */
const reportsOf = (reviewType: number) => (db: Records) => ({
  taskid: db.displayTasks[3]!.id,
  state: 2 + reviewType,
  reviewType,
  depot_num: 12,
});

const item = '.display-item > .card-head';
const lastItem = '.display-item:last-child > .card-head';

export const openings: Openings = {
  'html/community/display/display_task': { title: '陈列任务', user: store },
  'html/community/display/display_task_rectify': { title: '陈列任务整改', user: store },
  'html/community/display/display_task_detail': [
    { title: '任务详情', user: store, params: taskAt(1), taps: [item] },
    { name: 'new', title: '任务详情', user: store, params: taskAt(0), taps: [lastItem] },
    { name: 'reading', title: '任务详情', user: store, params: taskAt(2) },
    { name: 'rejected', title: '任务详情', user: store, params: rejected, taps: [lastItem] },
    { name: 'mended-elsewhere', title: '任务详情', user: store, params: taskAt(5) },
    { name: 'approved', title: '任务详情', user: store, params: taskAt(8), taps: [item] },
  ],
  'html/community/display/display_audit': { title: '审核记录', user: store, params: log },
  'html/community/display/display_task_approval': { title: '陈列任务审核', user: auditor },
  'html/community/display/display_task_review': [
    { title: '陈列任务审批', user: office },
    { name: 'month', title: '陈列任务审批', user: office, taps: ['[val="7"]'] },
    { name: 'days', title: '陈列任务审批', user: office, taps: ['自定义'] },
  ],
  'html/community/display/display_list': [
    { title: '陈列任务审核', user: auditor, params: reportsOf(0) },
    { name: 'unsubmitted', title: '陈列任务审批', user: office, params: reportsOf(1), taps: ['.vektab[val="5"]'] },
  ],
  'html/community/display/display_list_detail': [
    { title: '任务审核', user: auditor, params: reportFor('0'), taps: [item] },
    { name: 'approver', title: '任务审批', user: office, params: reportFor('1'), taps: [item] },
  ],
};
