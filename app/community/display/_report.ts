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
export const isPassed = (item: DisplayPlanItem): boolean => [Result.toApprove, Result.approved].includes(resultOf(item));

/** Who has the report open. */
export interface Opener {
  storeId: string;
  /** He came from the list of what has to be mended, the only way to a report that was rejected. */
  isRectifying: boolean;
}

export interface ItemRules {
  /** Whether photos, videos and the remark may change. */
  canChange: boolean;
  /** The mark in the item's head: how far the uploads are, or what the reviewers have said. */
  mark: 'upload' | 'review' | 'none';
}

export interface ReportRules {
  canSubmit: boolean;
  /** Whether the head tells what became of the report, and the items lead to their reviews. */
  showsSummary: boolean;
  showsReviews: boolean;
  of(item: DisplayPlanItem): ItemRules;
}

/** What a store may do with a report. Only one that was never rejected is bound to the end of its task. */
export function editRules(report: DisplayReport, task: DisplayTask, opener: Opener, now = today()): ReportRules {
  const state = resultOf(report);
  const isOwn = text(report, 'departmentId') === opener.storeId;
  const wasRejected = number(report, 'rejectNum') > 0;
  const isDecided = [Result.toApprove, Result.approved].includes(state);
  const isInAudit = state === Result.toAudit && number(report, 'state') === 1;
  const isReadOnly = isDecided || isInAudit || (wasRejected && !opener.isRectifying);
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
  const result = await request(displayService('querysub'), query);
  const detail = result.success ? recordOf(result.data) : undefined;
  if (!detail) return result;
  const report = recordOf(Vek.getVal(detail, 'report', '1')) ?? (await find());
  if (report) return { ...result, data: { ...detail, report } };
  if (await VekApiUI.confirmPop({ msg: question, sureText: '重试', cancelText: '返回' }))
    return loadDetail(query, question, find);
  device.windows.close();
  return { ...result, success: false, msg: question.split('，')[0]! };
}
