// The records of inspections: a plan's report, or a question that was reported without a plan.
import { html, type Markup, type ServerRecord, VekApiUI } from 'core';
import { dayOf, number, save, stateLook, text } from 'kit';

/** A report or a question, as a store's history has them. */
export type InspectionHistoryRecord = ServerRecord;

export const isReport = (record: InspectionHistoryRecord): boolean => Boolean(text(record, 'REPORT_ID'));

/** A tag with this name, which says how far the store has come. */
export const stateTag = (name = ''): Markup => (name ? html`<i class="tag ${stateLook(name)}">${name}</i>` : html``);

const states: Record<string, string> = { 0: '待整改', 1: '整改完成' };

export const stateOf = (question: ServerRecord): Markup => stateTag(states[text(question, 'state')] ?? '');

/** "得分78/100，复核得分-" */
export function scoresOf(report: ServerRecord): Markup {
  const [score, full, review] = ['SCORE', 'TOTAL_SCORE', 'REVIEW_SCORES'].map((name) => number(report, name));
  return html`得分<b class="figure">${score}</b>/${full}，\u200b复核得分${review ? `${review}/${full}` : '-'}`;
}

const reached = (record: ServerRecord, name: string, full: string) =>
  number(record, name) ? html`<b class="figure">${text(record, name)}</b>/${text(record, full)}` : '-';

/** The four figures of a report in a history, as the server writes them. */
export function reportFigures(record: ServerRecord): Markup {
  const rate = text(record, 'SCORE_RATE');
  const figures = {
    检查项: reached(record, 'checked_num', 'plan_num'),
    巡店结果: reached(record, 'SCORE', 'TOTAL_SCORE'),
    复核得分: reached(record, 'REVIEW_SCORES', 'TOTAL_SCORE'),
    得分率: ['', '0', '%'].includes(rate) ? '-' : html`<b class="figure">${rate}</b>`,
  };
  return html`<div class="report-figures">${Object.entries(figures).map(([name, figure]) => html`<div><div>${figure}</div><small>${name}</small></div>`)}</div>`;
}

export function openReport(report_id: string, title = '巡店报告'): void {
  VekApiUI.openWindow('base', 'check_depot_report', { title, content: 'html/check_depot/report', report_id });
}

/**
 * The parameters of a question's page. `query_type` is "-1" from a history, "0" for the question's handler, and "1" from the
 * messages.
 */
export function questionParams(question: ServerRecord, query_type: string): ServerRecord {
  const [question_id, question_type, ch_item_id] = ['question_id', 'question_type', 'ch_item_id'].map((name) =>
    text(question, name),
  );
  const content = 'html/check_depot/inspect_question_info';
  return { title: '问题详情', content, question_id, question_type, ch_item_id, query_type };
}

export function openQuestion(
  question: ServerRecord,
  query_type = text(device.page.params, 'query_type'),
  more: ServerRecord = {},
) {
  VekApiUI.openWindow('base', 'inspect_question_info', { ...questionParams(question, query_type), ...more });
}

export function openRecord(record: InspectionHistoryRecord): void {
  if (isReport(record)) openReport(text(record, 'REPORT_ID'));
  else if (text(record, 'QUESTION_ID')) openQuestion(record);
}

/** The question whether to delete a record. It quotes the record's own words, because one item may have several records. */
export const askToDelete = (record: InspectionHistoryRecord, question: string): string =>
  `${text(record, isReport(record) ? 'TITLE' : 'REMARK')} ${dayOf(text(record, 'CHECK_DATE'))}\n${question}`.trim();

/** Deletes a record after asking. True if it was deleted. */
export async function deleteRecord(record: InspectionHistoryRecord, sureText = '确定'): Promise<boolean> {
  const [delete_type, name] = isReport(record) ? ['1', '巡店报告'] : ['2', '问题反馈'];
  const [report_id, question_id] = [text(record, 'REPORT_ID'), isReport(record) ? '' : text(record, 'QUESTION_ID')];
  const deleted = await save({
    service: 'MiraBrelService.patrol.DeletePatrolHistoryService',
    params: { delete_type, report_id, question_id },
    confirm: { msg: askToDelete(record, `确定删除该${name}?`), sureText },
    failed: '删除失败',
    repeatable: true,
  });
  return Boolean(deleted);
}
