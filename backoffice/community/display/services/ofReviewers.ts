/*
 * Lets reviewers find display reports and decide on them, in two kinds of review: "0" audits and
 * "1" approves. Both kinds share their list functions and differ in the kind passed in, which also
 * selects the stores that the caller may judge. A reviewer goes from the tasks to the stores'
 * reports, then sets a result, remark and media for single items. These collect in the current
 * review, and checkingTaskReport weighs the results and closes the review with one decision on the
 * whole report.
 */
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service, type Takes } from '../../../server/service';
import { askedTask, judgedReport, judgedStores, keysOf } from '../asked';
import { mediumRow } from '../rows';
import type { DisplayReport, DisplayTask } from '../tables/displayTasks';
import { awaitedReview, decide, isJudged, isSubmitted, Result, type ReviewKind, reviewOf } from '../workflow';

const app = 'mira-service-mobile/api/mobile/displaytask/app';

/** A page of the display tasks that ask for photos. Tasks that are only read need no review. */
function tasksFor(ask: Ask, kind: ReviewKind) {
  // Both the tasks found and the numbers shown are limited to these stores, so two reviewers can
  // see different counts for the same task.
  const stores = new Set(judgedStores(ask, kind).map(({ id }) => id));
  const waitingIn = ({ id }: DisplayTask) =>
    ask.db.displayReports.filter((report) => report.taskId === id && stores.has(report.storeId) && awaitedReview(report) === kind)
      .length;
  const { begin, end } = ask.period;
  // A task matches when its days overlap the period, and an empty bound leaves that side open. A
  // task from 2024-05-01 to 2024-05-10 is found for 2024-05-08 to 2024-05-20. Dates compare
  // correctly as text because they run from year to day. Type "1" keeps only tasks with a report
  // waiting for this kind of review.
  const found = ask.db.displayTasks
    .filter((task) => task.kind === '0' && task.storeIds.some((id) => stores.has(id)))
    .filter((task) => (!end || task.begin <= end) && (!begin || task.end >= begin) && ask.matches(task.title))
    .filter((task) => ask.text('type') !== '1' || waitingIn(task) > 0)
    .sort((a, b) => b.begin.localeCompare(a.begin));
  return pageOf(ask, found, (task) => ({
    TASK_ID: task.id,
    TASK_TITLE: task.title,
    BEG_DATE: task.begin,
    END_DATE: task.end,
    DEPOT_NUM: task.storeIds.filter((id) => stores.has(id)).length,
    WAIT_NUM: waitingIn(task),
  }));
}

const paged = 'pageIndex pageSize searchKey';

service(`${app}/displayTaskCheck`, { form: 'microservice', keys: `${paged} type date` }, (ask) => tasksFor(ask, '0'));
service(`${app}/displayTaskPass`, { form: 'microservice', keys: `${paged} type date` }, (ask) => tasksFor(ask, '1'));

/** The tab of a report in a reviewer's list, and the code of its state there. */
function placeOf(report?: DisplayReport): [tab: string, state: string] {
  // A store that never opened the task and one that has only a draft look alike to the reviewer.
  if (!report || !isSubmitted(report)) return ['5', '5'];
  // The two failures share tab "1" but keep their own state codes. A new report state needs an
  // entry here, or reportsFor has nothing to destructure.
  const places: Record<string, [string, string]> = {
    [Result.toAudit]: ['2', '2'],
    [Result.toApprove]: ['3', '3'],
    [Result.approved]: ['4', '4'],
    [Result.auditFailed]: ['1', '6'],
    [Result.approvalFailed]: ['1', '7'],
  };
  return places[report.state]!;
}

/**
 * The values are the tabs that placeOf returns, so the two must be changed together.
 */
const counters = { WAITCHANGE: '1', WAITCHECK: '2', WAITPASS: '3', PASS: '4', UNCOMMIT: '5' };

/** The stores of a task with their reports, for one tab, and the counts of all tabs. */
function reportsFor(ask: Ask, kind: ReviewKind) {
  const { db } = ask;
  const task = askedTask(ask);
  // Starts from the stores, not the reports, so that a store without a report still shows up under
  // tab "5".
  const all = judgedStores(ask, kind)
    .filter(({ id }) => task.storeIds.includes(id))
    .map((store) => {
      const report = db.displayReports.find((one) => one.taskId === task.id && one.storeId === store.id);
      const [tab, state] = placeOf(report);
      return { store, report, tab, state };
    });
  const found = all.filter(({ store, tab }) => tab === ask.text('type') && ask.matches(task.title, store.name));
  const page = pageOf(ask, found, ({ store, report, state }) => {
    // State "5" may come with a draft, whose id is sent while its user and date stay blank. For
    // the other states placeOf has already made sure that there is a report.
    const user = state === '5' ? undefined : byId(db.users, report!.userId);
    return {
      TASK_ID: task.id,
      TASK_TITLE: task.title,
      REPORT_ID: report?.id ?? '',
      STATE: state,
      DEPOT_NAME: store.name,
      department_id: store.id,
      USER_NAME: user?.name ?? '',
      USER_MOBILE: user?.mobile ?? '',
      COMMIT_DATE: user ? report!.date : '',
      REJECT_NUM: report?.rejections ?? 0,
    };
  });
  // Counts come from all stores, not from the filtered list, so neither the chosen tab nor a
  // search changes them.
  const counts = Object.entries(counters).map(([name, tab]) => [name, all.filter((one) => one.tab === tab).length]);
  return { ...page, head: { head: [Object.fromEntries(counts)] } };
}

const reports: Takes = { form: 'microservice', ...keysOf(`${paged} taskId type reviewType`) };

service(`${app}/waittingForCheckTask`, reports, (ask) => reportsFor(ask, '0'));
service(`${app}/waittingForPassTask`, reports, (ask) => reportsFor(ask, '1'));

/** The caller's review of the item that the call names. */
function askedReview(ask: Ask) {
  // The callers write straight into the review returned here, so every check has to come before
  // it. An item that has already passed this kind of review is refused.
  const { report, kind } = judgedReport(ask);
  const item = report.items.find(({ itemId }) => itemId === ask.text('itemId'));
  if (!item) throw new Refusal('陈列项不存在');
  if (isJudged(item, kind)) throw new Refusal('该陈列项已通过');
  return reviewOf(report, item.itemId, kind);
}

service(
  `${app}/checkingTaskItemSub`,
  { form: 'microservice', ...keysOf('reportId reviewSequence result taskId reviewType itemId') },
  (ask) => {
    // "0" is passed and "1" is failed. An empty result is refused, so a choice can be changed but
    // not withdrawn.
    if (!['0', '1'].includes(ask.text('result'))) throw new Refusal('请选择审核结果');
    askedReview(ask).result = ask.text('result');
  },
);

service(
  `${app}/checkingTaskItemSubComment`,
  { form: 'microservice', ...keysOf('itemId remark reportId reviewSequence reviewType') },
  (ask) => {
    askedReview(ask).remark = ask.text('remark');
  },
);

service(
  `${app}/checkingTaskItemSubImgOrVideo`,
  { form: 'microservice JSON', ...keysOf('reportId reviewSequence reviewType itemId imgId? type url') },
  (ask) => {
    // This is the review's own array, so the push below stores the medium. With two media a third
    // is accepted, and a fourth is refused. A type other than "1" is kept as a photo.
    const { media } = askedReview(ask);
    if (!ask.text('url')) throw new Refusal('请先上传图片或视频');
    if (media.length >= 3) throw new Refusal('最多只能上传3个图片或视频');
    const medium = { id: ask.db.newId(), type: ask.text('type') === '1' ? '1' : '0', path: ask.text('url') };
    media.push(medium);
    return { addEftImg: mediumRow(medium) };
  },
);

service(`${app}/deleteDisplayTaskReviewImgOrVideoByEffectId`, { form: 'microservice', ...keysOf('effectId') }, (ask) => {
  const id = ask.text('effectId');
  // The call names only the medium, so its report has to be searched for.
  for (const report of ask.db.displayReports) {
    const kind = awaitedReview(report);
    // Only the last round and the awaited kind are searched, so media of a review that is already
    // decided are not found and end in the refusal below.
    const review = report.rounds.at(-1)?.reviews.find((one) => one.kind === kind && one.media.some((each) => each.id === id));
    if (!review) continue;
    // The kind is certain here, because a review was found by matching it. The right to judge is
    // checked before anything is removed.
    if (!judgedStores(ask, kind!).some((store) => store.id === report.storeId)) throw new Refusal('没有权限');
    review.media = review.media.filter((one) => one.id !== id);
    return;
  }
  throw new Refusal('图片或视频不存在');
});

service(
  `${app}/checkingTaskReport`,
  { form: 'microservice JSON', ...keysOf('resultState reportId reviewType reviewSequence') },
  (ask) => {
    const { report, kind } = judgedReport(ask);
    const isPassed = ask.text('resultState') === '0';
    // Items that already passed this kind of review have no say in the decision.
    const results = report.items
      .filter((item) => !isJudged(item, kind))
      .map(({ itemId }) => reviewOf(report, itemId, kind).result);
    // The decision must fit the item results: "0" and "1" together rule out passing, while "0" and
    // "0" rule out rejecting. With no items left to judge, every() is true, so a rejection is
    // refused then too.
    if (isPassed && results.includes('1')) throw new Refusal('存在不通过的陈列项，不能通过');
    if (!isPassed && results.every((result) => result === '0')) throw new Refusal('所有陈列项均已通过，不能驳回');
    decide(report, isPassed, ask.user.id, now());
  },
);
