/*
 * Lets a store work through its display tasks. Opening a task with savereport creates a draft
 * report, photos are then added or removed one at a time, and submitreport hands the whole in for
 * review. Changes to an existing report first pass openReport, and changes to photos also pass
 * openItem, which protects items that have passed. A task's state for a store is not stored but
 * worked out from its report and the current day. The remaining services show rejected reports,
 * past rounds and badge counts.
 */
import { askedStore } from '../../../stores/staff';
import { day, now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { isStaffOf } from '../../../server/rights';
import { type Ask, Refusal, service } from '../../../server/service';
import { askedReport, askedTask, judgedStores, keysOf, ownStore } from '../asked';
import { itemRow, itemsOf, mediumRow, reportRow, taskRow } from '../rows';
import type { DisplayReport, DisplayTask } from '../tables/displayTasks';
import { awaitedReview, isLocked, isRejected, isSubmitted, placesOf, reopen, Result, submit, uploadState } from '../workflow';

const app = 'mira-service-mobile/api/mobile/displaytask/app';
const form = 'microservice';

/** The store's tasks that have begun, the latest first. */
const tasksOf = ({ db }: Ask, storeId: string): DisplayTask[] =>
  db.displayTasks
    .filter(({ storeIds, begin }) => storeIds.includes(storeId) && begin <= day())
    .sort((a, b) => b.begin.localeCompare(a.begin));

/**
 * There is one report for a task and store, which savereport ensures by returning a known one. The
 * result is undefined until the store has opened the task.
 */
const reportOf = ({ db }: Ask, taskId: string, storeId: string): DisplayReport | undefined =>
  db.displayReports.find((one) => one.taskId === taskId && one.storeId === storeId);

/** A task's state for a store: "0" to do, "1" done, "2" ended without a report. */
function stateFor(ask: Ask, task: DisplayTask, storeId: string): string {
  // A report that was handed in counts as done even after the end, while a draft does not. The
  // last day still belongs to the task: with an end of 2024-05-10 it is "0" on that day and "2" on
  // the next.
  const report = reportOf(ask, task.id, storeId);
  return report && isSubmitted(report) ? '1' : task.end < day() ? '2' : '0';
}

const rejectedIn = (ask: Ask, storeId: string) =>
  ask.db.displayReports.filter((report) => report.storeId === storeId && isRejected(report));

service(`${app}/query`, { form, keys: 'pageIndex pageSize depotId querySearch state' }, (ask) => {
  const store = askedStore(ask);
  const wanted = ask.text('state');
  // The state is worked out before filtering because it is not a field of the task. "-2" asks for
  // every state.
  const found = tasksOf(ask, store.id)
    .filter((task) => ask.matches(task.title))
    .map((task) => ({ task, state: stateFor(ask, task, store.id) }))
    .filter(({ state }) => wanted === '-2' || state === wanted);
  return pageOf(ask, found, ({ task, state }) => {
    // A draft already carries the state toAudit, so RESULT_STATE stays blank until the report is
    // handed in. Otherwise a draft would look as if it were waiting for its audit.
    const report = reportOf(ask, task.id, store.id);
    return {
      TASK_ID: task.id,
      TASK_TITLE: task.title,
      TASK_TYPE: task.kind,
      BEG_DATE: task.begin,
      END_DATE: task.end,
      STATE: state,
      RESULT_STATE: report && isSubmitted(report) ? report.state : '',
      ITEM_NUM: itemsOf(ask.db, task.id).length,
    };
  });
});

service(`${app}/transformTask`, { form, ...keysOf('pageIndex pageSize searchKey taskId type departmentId') }, (ask) => {
  const store = askedStore(ask);
  // Type "2" asks for reports that were rejected at some time but no longer are; other types ask
  // for those rejected now.
  const isWanted = (report: DisplayReport) =>
    ask.text('type') === '2' ? report.rejections > 0 && !isRejected(report) : isRejected(report);
  // An empty taskId means all tasks. The title is looked up without a fallback, so a report's task
  // must still exist.
  const found = ask.db.displayReports
    .filter((report) => report.storeId === store.id && isWanted(report))
    .filter(({ taskId }) => !ask.text('taskId') || taskId === ask.text('taskId'))
    .filter(({ taskId }) => ask.matches(byId(ask.db.displayTasks, taskId)!.title))
    .sort((a, b) => b.date.localeCompare(a.date));
  // FAIL_NUM counts the items that the store can still change, not the rejections, which are in
  // REJECT_NUM.
  return pageOf(ask, found, (report) => ({
    TASK_ID: report.taskId,
    TASK_TITLE: byId(ask.db.displayTasks, report.taskId)!.title,
    RESULT_STATE: report.state,
    REJECT_NUM: report.rejections,
    COMMIT_DATE: report.date,
    FAIL_NUM: report.items.filter((item) => !isLocked(item)).length,
  }));
});

/** The decisions of the current review, which only its reviewer sees so far. */
function reviewRows(report: DisplayReport) {
  // Only the last round is read, and only the kind of review that is due. During an approval the
  // audit's decisions are therefore left out, and a report without rounds gives an empty list.
  const kind = awaitedReview(report);
  const reviews = report.rounds.at(-1)?.reviews.filter((one) => one.kind === kind) ?? [];
  return reviews.map(({ itemId, result, remark, media }) => ({
    itemId,
    result,
    remark,
    reviewItemEftImg: media.map(mediumRow),
  }));
}

service(`${app}/querysub`, { form, ...keysOf('taskId departId eftType=1', 'taskId report_id departId eftType=0') }, (ask) => {
  const task = askedTask(ask);
  // The store may not have opened the task yet. The task and its items are sent all the same, and
  // the report and review keys are left out rather than sent empty.
  const report = reportOf(ask, task.id, ask.text('departId'));
  return {
    task: taskRow(task),
    ...(report && { report: reportRow(ask.db, report) }),
    itemList: itemsOf(ask.db, task.id).map((item) => itemRow(item, report)),
    attchList: task.attachments.map(({ id, path }) => ({ attchId: id, attachUrl: path })),
    attchCount: task.attachments.length,
    ...(report && ask.text('eftType') === '0' && { reviewItemSub: reviewRows(report) }),
  };
});

service(`${app}/savereport`, { form, ...keysOf('taskId departmentId reportUserId') }, (ask) => {
  const { db, user } = ask;
  const [task, store] = [askedTask(ask), ownStore(ask)];
  if (!task.storeIds.includes(store.id)) throw new Refusal('本店没有该陈列任务');
  // Opening a task again returns the same report, so repeated calls neither duplicate it nor reset
  // its progress.
  const known = reportOf(ask, task.id, store.id);
  if (known) return reportRow(db, known);
  // The draft gets a progress entry for each item that the task has now, and later checks go by
  // these entries. A task without items gets an empty list. The user is whoever opened the task,
  // until submitreport replaces it.
  const report: DisplayReport = {
    id: db.newId(),
    taskId: task.id,
    storeId: store.id,
    userId: user.id,
    state: Result.toAudit,
    date: now(),
    rejections: 0,
    items: itemsOf(db, task.id).map(({ id }) => ({ itemId: id, state: Result.toAudit, rejections: 0, remark: '' })),
    effects: [],
    rounds: [],
  };
  db.displayReports.push(report);
  return reportRow(db, report);
});

/** A report that the store may change: before it is handed in, while the task runs, or after a rejection until the next audit. */
function openReport(ask: Ask, report: DisplayReport): DisplayReport {
  if (!isStaffOf(ask, report.storeId)) throw new Refusal('只有本店人员可以操作');
  // Comes before the two refusals below, so that a store can improve a rejected report even after
  // the task has ended. The second condition keeps a report open once it is back at toAudit after
  // a rejection.
  if (isRejected(report) || (report.rejections && report.state === Result.toAudit)) return report;
  if (isSubmitted(report)) throw new Refusal('陈列报告已提交，不能修改');
  // Only a report that was not handed in gets this far, so the deadline binds first drafts alone.
  if (byId(ask.db.displayTasks, report.taskId)!.end < day()) throw new Refusal('陈列任务已结束');
  return report;
}

/**
 * Works on the report's own entries, so an item of another task is refused as unknown. After a
 * rejection, the items that passed stay closed while the others can be changed.
 */
function openItem(report: DisplayReport, itemId: string): void {
  const item = report.items.find((one) => one.itemId === itemId);
  if (!item) throw new Refusal('陈列项不存在');
  if (isLocked(item)) throw new Refusal('该陈列项已通过，不能修改');
}

service(`${app}/savereporteft`, { form, ...keysOf('reportId itemId imgId type url reviewSequence') }, (ask) => {
  const { db, text } = ask;
  const report = openReport(ask, askedReport(ask));
  openItem(report, text('itemId'));
  // The photo must belong to one of the item's places, or itemRow would have no list to show it
  // in. The item lookup relies on openItem having found the id.
  if (!placesOf(byId(db.displayItems, text('itemId'))!).includes(text('imgId'))) throw new Refusal('示意图不存在');
  if (!text('url')) throw new Refusal('请先上传图片或视频');
  const effect = {
    id: db.newId(),
    itemId: text('itemId'),
    sampleId: text('imgId'),
    type: text('type') === '1' ? '1' : '0',
    path: text('url'),
  };
  // The effect goes on the report itself. Afterwards reopen is called for its item, as it is after
  // a removal.
  report.effects.push(effect);
  reopen(report, effect.itemId);
  return mediumRow(effect);
});

service(`${app}/deletereporteft`, { form, ...keysOf('effectId') }, (ask) => {
  const id = ask.text('effectId');
  // The call gives only the effect's id, so the report is found through it. An unknown id gives a
  // count of 0 instead of a refusal, so deleting twice does no harm.
  const holder = ask.db.displayReports.find(({ effects }) => effects.some((one) => one.id === id));
  if (!holder) return { count: 0 };
  const report = openReport(ask, holder);
  // The item's id must be read before the effect is removed, because openItem and reopen both need
  // it.
  const { itemId } = report.effects.find((one) => one.id === id)!;
  openItem(report, itemId);
  report.effects = report.effects.filter((one) => one.id !== id);
  reopen(report, itemId);
  return { count: 1 };
});

service(`${app}/submitreport`, { form, ...keysOf('reportId remarkJson taskType?') }, (ask) => {
  const { db, user } = ask;
  const report = openReport(ask, askedReport(ask));
  const isReading = byId(db.displayTasks, report.taskId)!.kind === '1';
  const isDone = ({ itemId }: { itemId: string }) => uploadState(byId(db.displayItems, itemId)!, report.effects) === '2';
  // Every open item must have upload state "2", and locked items are skipped. A task without items
  // passes this test, which lets a task that is only read be handed in.
  if (!report.items.filter((item) => !isLocked(item)).every(isDone)) throw new Refusal('请配置完所有陈列项');
  // Ids are turned into text to match the report's: an itemId of 78201 in the JSON is found as
  // "78201".
  const remarks = new Map<string, string>(
    (ask.json('remarkJson') ?? []).map((one: { itemId: string; remark: string }) => [String(one.itemId), one.remark]),
  );
  // Remarks are replaced, not merged: an open item that is missing from the JSON loses its earlier
  // remark. Locked items keep theirs.
  for (const item of report.items) if (!isLocked(item)) item.remark = remarks.get(item.itemId) ?? '';
  // Must run before the state is set to approved below, so that the approval of a task that is
  // only read is the final state.
  submit(report, now());
  report.userId = user.id;
  // A task that is only read needs no review.
  if (isReading) report.state = Result.approved;
});

const kindNames: Record<string, string> = { 0: '通过', 1: '不通过' };

/** The photos and videos of an item in each round, with the reviews that they got. */
service(`${app}/checkingRecordItemSub`, { form, ...keysOf('reportId itemId') }, (ask) => {
  const report = askedReport(ask);
  const isOfItem = ({ itemId }: { itemId: string }) => itemId === ask.text('itemId');
  // Photos come from the round, not from the report's current effects, so the history shows what
  // was handed in each time. Reviews without a time are left out because they are still undecided.
  return report.rounds.map(({ at, effects, reviews }) => ({
    review: { COMMIT_DATE: at },
    reportImgMap: effects.filter(isOfItem).map(mediumRow),
    msgList: reviews
      .filter((one) => isOfItem(one) && one.at)
      .map((one) => ({
        REVIEW_TYPE: one.kind,
        RESULT: kindNames[one.result],
        REMARK: one.remark,
        USER_NAME: byId(ask.db.users, one.userId)!.name,
        CREATE_DATE: one.at,
        reviewImgMap: one.media.map(mediumRow),
      })),
  }));
});

/** The numbers on the badges: tasks to do and reports to improve for the store, reports to audit and to approve for the user. */
service(`${app}/display/count`, { form, keys: 'depotId userId' }, (ask) => {
  const { db, store } = ask;
  // Counts reports, not tasks or items, and only in stores that the caller may judge for this
  // kind.
  const waiting = (kind: '0' | '1') => {
    const stores = new Set(judgedStores(ask, kind).map(({ id }) => id));
    return db.displayReports.filter((report) => stores.has(report.storeId) && awaitedReview(report) === kind).length;
  };
  const storeId = store?.id ?? '';
  const toDo = tasksOf(ask, storeId).filter((task) => stateFor(ask, task, storeId) === '0').length;
  // The order matters, because TYPE is the position plus one. With counts of 2, 1, 0 and 3, TYPE 1
  // is two tasks to do and TYPE 4 is three reports to approve.
  const counts = [toDo, rejectedIn(ask, storeId).length, waiting('0'), waiting('1')];
  return counts.map((NUM, at) => ({ TYPE: at + 1, NUM }));
});
