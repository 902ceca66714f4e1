// A store's report on a display task: its codes, and who may change what.
import { html, type Markup, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, number, queue, recordOf, request, stateLook, text, today } from 'kit';

export type DisplayTask = ServerRecord;
export type DisplayReport = ServerRecord;
export type DisplayPlanItem = ServerRecord;
/** All that a page of one report shows. */
export type DisplayTaskDetail = ServerRecord;

const service = 'mira-service-mobile/api/mobile/displaytask/app';

/** The address of one of the services for display tasks. */
export const displayService = (name: string): string => `${service}/${name}`;

/** A record or a list within another record. */
export const partOf = (record: ServerRecord, name: string): any => Vek.getVal(record, name, '1');

/** The result codes of reports and items. A new report has no code yet, which counts as `toAudit`. */
export const Result = { toAudit: 0, toApprove: 1, auditFailed: 2, approved: 3, approvalFailed: 4 };

export const resultOf = (record: ServerRecord): number => number(record, 'resultState');

const names = ['待审核', '待审批', '审核不通过', '审批通过', '审批不通过'];

/** The tag for a result code. An unknown code is shown as it is. */
export function resultTag(code: string): Markup {
  const name = names[Number(code)] ?? code;
  return name && code !== '' ? html`<i class="tag ${stateLook(name)}">${name}</i>` : html``;
}

/** The tag of an item within its report. Once the store has handed in a rejected item again, it waits for the audit again. */
export function itemTag(item: DisplayPlanItem, report: DisplayReport): Markup {
  const [state, ofReport] = [resultOf(item), resultOf(report)];
  if (state === Result.toApprove && [Result.toAudit, Result.auditFailed].includes(ofReport))
    return html`<i class="tag success">审核通过</i>`;
  const hasFailed = state === Result.auditFailed || state === Result.approvalFailed;
  return resultTag(String(hasFailed && ofReport === Result.toAudit ? Result.toAudit : state));
}

/** A report or item that has passed can't be changed any more. */
export const isPassed = (one: ServerRecord): boolean => [Result.toApprove, Result.approved].includes(resultOf(one));

/** Whether the report is with its reviewers, or approved. */
const isHandedIn = (report: DisplayReport): boolean =>
  isPassed(report) || (resultOf(report) === Result.toAudit && number(report, 'state') === 1);

const changes = queue();

/** Reports are read only after this change has ended: otherwise the page would show the report as it was before the change. */
export function undisturbed<T>(change: Promise<T>): Promise<T> {
  void changes.run(() => change);
  return change;
}

/** Reads the task after the changes under way, and again when another change began meanwhile: the answer would be out of date. */
async function readTask(query: ServerRecord): Promise<RequestResult> {
  const before = changes.ended();
  await before;
  const result = await request(displayService('querysub'), query);
  return changes.ended() === before ? result : readTask(query);
}

/** The user who has opened the report. */
interface Opener {
  storeId: string;
  /** Whether the report was opened from the list of rejected reports. Only from there can a rejected report be changed. */
  isRectifying: boolean;
}

interface ItemRules {
  /** Whether photos, videos and the remark may change. */
  canChange: boolean;
  /** The mark in the item's head: the state of the uploads, or the reviewers' result. */
  mark: 'upload' | 'review' | 'none';
}

export interface ReportRules {
  canSubmit: boolean;
  /** The report was rejected, and can be changed only when it is opened from the list of rejected reports. */
  isMendedElsewhere: boolean;
  /** Whether the head of the page shows the result, and whether the items lead to their reviews. */
  showsSummary: boolean;
  showsReviews: boolean;
  of(item: DisplayPlanItem): ItemRules;
}

/** What a store may do with a report. The task's end date counts only for a report that was never rejected. */
export function editRules(report: DisplayReport, task: DisplayTask, opener: Opener, now = today()): ReportRules {
  const isOwn = text(report, 'departmentId') === opener.storeId;
  const wasRejected = number(report, 'rejectNum') > 0;
  const isDecided = isPassed(report);
  // A rejected report stays open to changes until it has passed the audit.
  const isReadOnly = isDecided || (wasRejected ? !opener.isRectifying : isHandedIn(report));
  const end = dayOf(text(task, 'endDate'));
  const hasEnded = !isDecided && !wasRejected && end < now;
  const canSubmit = isOwn && !isReadOnly && !hasEnded;

  function markOf(item: DisplayPlanItem): ItemRules['mark'] {
    const showsReview = isReadOnly || (wasRejected && resultOf(item) !== Result.toAudit);
    if (!showsReview) return 'upload';
    return isOwn || isDecided ? 'review' : 'none';
  }

  return {
    canSubmit,
    isMendedElsewhere: isOwn && wasRejected && !opener.isRectifying && !isHandedIn(report),
    showsSummary: (isReadOnly || wasRejected) && !hasEnded,
    showsReviews: isReadOnly || wasRejected,
    of: (item) => ({ canChange: canSubmit && !isPassed(item), mark: markOf(item) }),
  };
}

/**
 * Loads a task with its report. If there is no report, `find` may provide one; otherwise the user is asked whether to try
 * again or to go back.
 */
export async function loadDetail(
  query: ServerRecord,
  question: string,
  find: () => Promise<DisplayReport | undefined> = async () => undefined,
): Promise<RequestResult<DisplayTaskDetail>> {
  const result = await readTask(query);
  const detail = result.success ? recordOf(result.data) : undefined;
  if (!detail) return result;
  const report = recordOf(partOf(detail, 'report')) ?? (await find());
  if (report) return { ...result, data: { ...detail, report } };
  if (await VekApiUI.confirmPop({ msg: question, sureText: '重试', cancelText: '返回' }))
    return loadDetail(query, question, find);
  device.windows.close();
  return { ...result, success: false, msg: question.split('，')[0]! };
}
