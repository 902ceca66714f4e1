// A store's report on a display task: its codes, and who may change what.
import { html, type Markup, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, number, recordOf, request, stateLook, text, today } from 'kit';

export type DisplayTask = ServerRecord;
export type DisplayReport = ServerRecord;
export type DisplayPlanItem = ServerRecord;
/** All that a page of one report shows. */
export type DisplayTaskDetail = ServerRecord;

const service = 'mira-service-mobile/api/mobile/displaytask/app';

/** The address of one of the services for display tasks. */
export const displayService = (name: string): string => `${service}/${name}`;

/** A record or a list that stands within another. */
export const partOf = (record: ServerRecord, name: string): any => Vek.getVal(record, name, '1');

/** Of reports and of their items. A report that has just been begun has none yet, which is the first. */
export const Result = { toAudit: 0, toApprove: 1, auditFailed: 2, approved: 3, approvalFailed: 4 };

export const resultOf = (record: ServerRecord): number => number(record, 'resultState');

const names = ['待审核', '待审批', '审核不通过', '审批通过', '审批不通过'];

/** A state by its code; one that nobody knows is shown as it is. */
export function resultTag(code: string): Markup {
  const name = names[Number(code)] ?? code;
  return name && code !== '' ? html`<i class="tag ${stateLook(name)}">${name}</i>` : html``;
}

/** How an item stands within its report: what failed waits for the audit again once the store has handed it in anew. */
export function itemTag(item: DisplayPlanItem, report: DisplayReport): Markup {
  const [state, ofReport] = [resultOf(item), resultOf(report)];
  if (state === Result.toApprove && [Result.toAudit, Result.auditFailed].includes(ofReport))
    return html`<i class="tag success">审核通过</i>`;
  const hasFailed = state === Result.auditFailed || state === Result.approvalFailed;
  return resultTag(String(hasFailed && ofReport === Result.toAudit ? Result.toAudit : state));
}

/** What has passed is never changed. */
export const isPassed = (one: ServerRecord): boolean => [Result.toApprove, Result.approved].includes(resultOf(one));

/** It is with its reviewers, or through. */
export const isHandedIn = (report: DisplayReport): boolean =>
  isPassed(report) || (resultOf(report) === Result.toAudit && number(report, 'state') === 1);

let changes: Promise<unknown> = Promise.resolve();

/** Until this has ended nothing is drawn anew: the report would stand there as it was before the change. */
export function undisturbed<T>(change: Promise<T>): Promise<T> {
  changes = Promise.allSettled([changes, change]);
  return change;
}

/** What was asked for before a change is old. */
async function readTask(query: ServerRecord): Promise<RequestResult> {
  await changes;
  const before = changes;
  const result = await request(displayService('querysub'), query);
  return changes === before ? result : readTask(query);
}

/** Who has the report open. */
interface Opener {
  storeId: string;
  /** He came from the list of what has to be mended, the only way to a report that was rejected. */
  isRectifying: boolean;
}

interface ItemRules {
  /** Whether photos, videos and the remark may change. */
  canChange: boolean;
  /** The mark in the item's head: how far the uploads are, or what the reviewers have said. */
  mark: 'upload' | 'review' | 'none';
}

export interface ReportRules {
  canSubmit: boolean;
  /** It was rejected, and has to be opened from the list of what is to be mended. */
  isMendedElsewhere: boolean;
  /** Whether the head tells what became of the report, and the items lead to their reviews. */
  showsSummary: boolean;
  showsReviews: boolean;
  of(item: DisplayPlanItem): ItemRules;
}

/** What a store may do with a report. Only one that was never rejected is bound to the end of its task. */
export function editRules(report: DisplayReport, task: DisplayTask, opener: Opener, now = today()): ReportRules {
  const isOwn = text(report, 'departmentId') === opener.storeId;
  const wasRejected = number(report, 'rejectNum') > 0;
  const isDecided = isPassed(report);
  // Who mends a report may go on with that until it is decided.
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
 * Asks for a task with its report. Where there is no report, `find` may bring one; otherwise the person is asked whether
 * to try again or to go back.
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
