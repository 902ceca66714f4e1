/*
 * Runs the mending of items that failed an inspection, as an exchange between the store and an
 * auditor. The store saves an attempt for each open item and hands the task in; the auditor judges
 * the attempts one by one and then closes the task or sends it back for another round. Three kinds
 * of state move together: the task's state, the result of each item, and the result of each
 * attempt, and their codes differ. The services change these objects in place, and the lists and
 * counts are worked out from them on each call.
 */
import { visibleStores } from '../../../server/ask';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { isStaffOf } from '../../../server/rights';
import { type Ask, Refusal, service } from '../../../server/service';
import { notifyManagers } from '../../../messages/tables/notifications';
import { taskNotice } from '../../notices';
import { askedReport } from '../../reports';
import { groupRows, reportRow, resultsOf } from '../../rows';
import type { InspectionReport, ItemResult } from '../../tables/inspections';
import { hasTask, rectificationOf } from '../state';
import type { RectifyRecord } from '../tables/rectifications';
import { keysOf } from '../../whose';

const inspection = 'MiraBrelService.checkDepot';

/**
 * A task goes from "0" to "2" when the store hands it in, then to "1" if it passes or back to "0"
 * if it is rejected.
 */
const stateNames: Record<string, string> = { 0: '待整改', 2: '待审核', 1: '整改完成' };
/** The state of the tasks that a list asks for, by its `query_type`. */
const listed: Record<string, string> = { 0: '0', 2: '2', 3: '1' };

/** The items that didn't pass the inspection. */
const toMend = ({ db }: Ask, report: InspectionReport): ItemResult[] =>
  resultsOf(db, report.id).filter(({ result }) => result !== '1');

function taskRow(ask: Ask, report: InspectionReport) {
  const { state, rejections } = rectificationOf(ask.db, report.id);
  // An item that was mended gets the result "3", not "1", so it stays in this list and the total
  // doesn't shrink as work proceeds. Results "1", "0", "2", "3" give a total of 3 with 1
  // rectified.
  const items = toMend(ask, report);
  return {
    ...reportRow(ask.db, report),
    RESULT: state,
    RESULT_DESCRIBE: stateNames[state],
    TOTAL_RECTIFY_NUM: items.length,
    RECTIFIED_NUM: items.filter(({ result }) => result === '3').length,
    RECH_FINISH_DATE: report.rectifyBy,
    REPORT_DATE: report.date,
    REJECT_NUM: rejections,
  };
}

/** The mending tasks of these stores, the latest visit first. */
const tasksOf = ({ db }: Ask, storeIds: string[], state?: string) =>
  db.inspectionReports
    .filter((report) => hasTask(report) && storeIds.includes(report.storeId))
    .filter(({ id }) => state === undefined || rectificationOf(db, id).state === state)
    .sort((a, b) => b.date.localeCompare(a.date));

/** A page of a tab, or only the task that the call names, in whatever state. */
function answerTasks(ask: Ask, storeIds: string[]) {
  // A named report is looked up without regard to storeIds or query_type, and the answer is an
  // array instead of a page. It is empty if the report has no mending task.
  if (ask.text('report_id')) return [askedReport(ask)].filter(hasTask).map((report) => taskRow(ask, report));
  // An unknown query_type becomes "", which is none of the task states, so the page is empty
  // instead of showing tasks in all states.
  return pageOf(ask, tasksOf(ask, storeIds, listed[ask.text('query_type')] ?? ''), (report) => taskRow(ask, report));
}

const ownStore = ({ text }: Ask): string[] => [text('depot_id')];
/** The call names the auditor's own store, which doesn't say which stores to audit. */
const auditedStores = ({ db, user }: Ask) => (user.type === '2' ? [] : visibleStores(db, user).map(({ id }) => id));

const tab = 'pageIndex pageSize depot_id query_type';
const task = 'depot_id report_id query_type';

// With a report_id the stores play no part in the answer, so none are passed.
service(`${inspection}.PageQueryRectifyTaskListService`, { form: 'invoke', ...keysOf(tab, task) }, (ask) =>
  answerTasks(ask, ask.text('report_id') ? [] : ownStore(ask)),
);

service(
  `${inspection}.PageQueryRectifyCheckListService`,
  { form: 'invoke', ...keysOf(`${tab} user_id`, `${task} user_id`) },
  (ask) => answerTasks(ask, auditedStores(ask)),
);

service(
  `${inspection}.QueryUnCommitTaskNumService`,
  { form: 'invoke', keys: 'depot_id' },
  (ask) => tasksOf(ask, ownStore(ask), '0').length,
);

// Store users get 0 here, because auditedStores gives them no stores.
service(
  `${inspection}.QueryUnCheckTaskNumService`,
  { form: 'invoke', keys: 'user_id' },
  (ask) => tasksOf(ask, auditedStores(ask), '2').length,
);

service(`${inspection}.QueryRectifyTaskDetailListService`, { form: 'invoke', ...keysOf('report_id') }, (ask) => {
  // Items without any result are left out as well as those that passed. The callback's argument
  // can be missing, hence the test before its result is read.
  const groups = groupRows(ask.db, askedReport(ask), (found) => Boolean(found && found.result !== '1'));
  return groups.map(({ result_data: subList, ...group }) => ({ ...group, subList }));
});

function askedTask(ask: Ask): InspectionReport {
  const report = askedReport(ask);
  if (!hasTask(report)) throw new Refusal('整改任务不存在');
  return report;
}

/** The task that the call names. It has to belong to the caller's own store. */
function taskOfStore(ask: Ask) {
  const report = askedTask(ask);
  // Being able to open the report isn't enough: mending is reserved for staff of the visited
  // store.
  if (!isStaffOf(ask, report.storeId)) throw new Refusal('只有被巡店铺可以整改');
  return { report, rectification: rectificationOf(ask.db, report.id) };
}

/** The task that the call names. The store must have handed it in. */
function taskOfAuditor(ask: Ask) {
  const report = askedTask(ask);
  const rectification = rectificationOf(ask.db, report.id);
  if (ask.user.type === '2') throw new Refusal('店铺人员不能审核');
  // Judging is possible only between the store's handing in and the auditor's final answer.
  // Outside that time the store may still be changing its attempts, or the task is closed.
  if (rectification.state !== '2') throw new Refusal('整改任务不在审核中');
  return { report, rectification };
}

service(`${inspection}.CommitRectifyReportService`, { form: 'invoke', ...keysOf(task) }, (ask) => {
  const { report, rectification } = taskOfStore(ask);
  if (rectification.state !== '0') throw new Refusal('整改任务已提交');
  // Items that were accepted in an earlier round are "3" and don't hold up the task. After a
  // rejection, "3" and "2" can be handed in, but "3" and "0" can't.
  if (toMend(ask, report).some(({ result }) => result === '0')) throw new Refusal('尚有项目未整改');
  rectification.state = '2';
});

service(`${inspection}.CheckRectifyReportService`, { form: 'invoke', ...keysOf('depot_id report_id check_type') }, (ask) => {
  const { report, rectification } = taskOfAuditor(ask);
  const results = toMend(ask, report).map(({ result }) => result);
  // Each item needs a verdict first. An item is "2" from the store's attempt until the auditor
  // judges it, after which it is "3" or "0".
  if (results.includes('2')) throw new Refusal('存在未审核项');
  const isPassed = ask.text('check_type') === '1';
  // The overall answer has to agree with the verdicts. With "3" and "0", passing is refused
  // because true equals true, while rejecting goes on. With "3" and "3", rejecting is refused
  // because both sides are false.
  if (isPassed === results.includes('0')) throw new Refusal(isPassed ? '存在未通过项' : '不存在未通过项');
  // Any check_type other than "1" is a rejection. It reopens the task for the store and raises the
  // count, for example from 0 to 1.
  Object.assign(rectification, isPassed ? { state: '1' } : { state: '0', rejections: rectification.rejections + 1 });
  if (!isPassed) notifyManagers(ask.db, report.storeId, taskNotice(report, now()));
});

/** The store's attempts to mend the item that the call names, the latest first. */
const attempts = ({ db, text }: Ask): RectifyRecord[] =>
  db.rectifyRecords
    .filter(({ reportId, itemId }) => reportId === text('report_id') && itemId === text('plan_detail_id'))
    .sort((a, b) => b.at.localeCompare(a.at) || Number(b.id) - Number(a.id));

service(`${inspection}.QueryRectifyHistoryService`, { form: 'invoke', ...keysOf('depot_id report_id plan_detail_id') }, (ask) => {
  askedReport(ask);
  // An attempt that hasn't been judged has an empty checkerId, which gives an empty name.
  const nameOf = (userId: string) => byId(ask.db.users, userId)?.name ?? '';
  return attempts(ask).map((one) => ({
    RE_REPORT_ID: one.id,
    RESULT: one.result,
    COMMIT_REMARK: one.text,
    COMMIT_IMGS: one.photos,
    COMMIT_VIDEO_URL: one.videos,
    COMMIT_USER: nameOf(one.userId),
    COMMIT_DATE: one.at,
    REMARK: one.checkText,
    CHECK_IMGS: one.checkPhotos,
    CHECK_VIDEO_URL: one.checkVideos,
    CHECK_NAME: nameOf(one.checkerId),
    CHECK_DATE: one.checkedAt,
  }));
});

/**
 * Finds any item that didn't pass the visit, even one that has since been accepted as "3", so
 * callers check the result where it matters. They also write the new result to the object returned
 * here.
 */
function askedResult(ask: Ask, report: InspectionReport): ItemResult {
  const found = toMend(ask, report).find(({ itemId }) => itemId === ask.text('plan_detail_id'));
  if (!found) throw new Refusal('该项无需整改');
  return found;
}

service(
  `${inspection}.SaveCommitRectifyItemService`,
  {
    form: 'invoke',
    ...keysOf('re_report_id depot_id user_id report_id plan_detail_id commit_remark commit_imgs commit_video_url'),
  },
  (ask) => {
    const { db, text, user } = ask;
    const { report, rectification } = taskOfStore(ask);
    const found = askedResult(ask, report);
    // The latest attempt, or undefined if the store hasn't tried to mend this item yet.
    const [last] = attempts(ask);
    if (!text('commit_remark') || !text('commit_imgs')) throw new Refusal('请填写整改说明并上传图片');
    const attempt = {
      text: text('commit_remark'),
      photos: text('commit_imgs'),
      videos: text('commit_video_url'),
      userId: user.id,
      at: now(),
    };
    // With a re_report_id the call edits an attempt instead of adding one.
    if (text('re_report_id')) {
      // Only the latest attempt can be edited, and only while it is unjudged and the task is still
      // with the store. This keeps the auditor from judging something that changes meanwhile.
      const isOpen = last?.id === text('re_report_id') && last.result === '0' && rectification.state === '0';
      if (!isOpen) throw new Refusal('整改记录已提交审核，不能修改');
      Object.assign(last, attempt);
      // The item is already "2" from when the attempt was first saved, so its result needs no
      // change.
      return;
    }
    // A new attempt needs an item that is still open, either untouched or rejected. That leaves at
    // most one unjudged attempt per item, and rejected ones remain as history.
    if (found.result !== '0') throw new Refusal('该项已添加整改记录');
    const unchecked = { checkText: '', checkPhotos: '', checkVideos: '', checkerId: '', checkedAt: '' };
    db.rectifyRecords.push({
      id: db.newId(),
      reportId: report.id,
      itemId: found.itemId,
      result: '0',
      ...attempt,
      ...unchecked,
    });
    // From now on the item counts as waiting for a verdict, which allows the task to be handed in
    // and blocks a second new attempt.
    found.result = '2';
  },
);

service(
  `${inspection}.SaveCheckRectifyItemService`,
  {
    form: 'invoke',
    ...keysOf('re_report_id depot_id report_id plan_detail_id remark result user_id check_imgs check_video_url'),
  },
  (ask) => {
    const { text, user } = ask;
    const { report } = taskOfAuditor(ask);
    const found = askedResult(ask, report);
    const [last] = attempts(ask);
    const result = text('result');
    // Only the latest attempt can be judged. A verdict on an older one would set the item's result
    // from work that has been replaced.
    if (!last || last.id !== text('re_report_id')) throw new Refusal('整改记录不存在');
    if (!['1', '2'].includes(result)) throw new Refusal('请选择审核结果');
    Object.assign(last, {
      result,
      checkText: text('remark'),
      checkPhotos: text('check_imgs'),
      checkVideos: text('check_video_url'),
      checkerId: user.id,
      checkedAt: now(),
    });
    // The attempt and the item use different codes. Verdict "1" is stored on the attempt and makes
    // the item "3"; verdict "2" makes the item "0", open again. Until the task is closed or sent
    // back, a new verdict on the same attempt replaces the old one.
    found.result = result === '1' ? '3' : '0';
  },
);
