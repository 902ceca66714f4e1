// What is left of an inspection: a plan's report, or a question that was raised without a plan.
import { html, type Markup, type ServerRecord, VekApiUI } from 'core';
import { number, text } from 'kit';

const looks: Record<string, string> = { 待整改: 'danger', 待审核: 'warning', 已整改: 'success', 整改完成: 'success' };

/** How far the store has come, by its name. */
export const stateTag = (name = ''): Markup => (name ? html`<i class="tag ${looks[name] ?? ''}">${name}</i>` : html``);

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

/** `query_type` is "-1" from a history, "0" for who has to mend it, "1" from the messages. */
export function openQuestion(question: ServerRecord, query_type = device.page.params.query_type, more: ServerRecord = {}): void {
  const [question_id, question_type, ch_item_id] = ['question_id', 'question_type', 'ch_item_id'].map((name) =>
    text(question, name),
  );
  const content = 'html/check_depot/inspect_question_info';
  const params = { question_id, question_type, ch_item_id, query_type, ...more };
  VekApiUI.openWindow('base', 'inspect_question_info', { title: '问题详情', content, ...params });
}
