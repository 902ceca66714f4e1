// A plan's report, only to be read. The page's style sheet imports `planReport.css`.
import { $, html, type Markup, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, draw, failureBlock, flag, number, recordOf, request, rowsOf, text } from 'kit';
import { hourOf } from './hours';
import { drawFindings, type PlanItem, Result } from './planItems';
import templates from './planReport.html';

$(document.body).append(templates);

/** How many items the store has to mend, and whether it was given them as a task. */
export const toMendOf = (report: ServerRecord): string =>
  (number(report, 'rechCount') > 0 ? String(number(report, 'rechCount')) : '无') +
  (flag(report, 'IS_RECH') ? '（已生成整改任务）' : '');

/** Opens what the store has sent in for an item of a report. */
function openRecords(report_id: string, item: PlanItem): void {
  VekApiUI.openWindow('base', 'check_depot_recheck_record', {
    title: '整改记录',
    content: 'html/check_depot/recheck_record',
    report_id,
    plan_detail_id: text(item, 'PLAN_DETAIL_ID'),
    result: text(item, 'RESULT'),
    check_type: '3',
    item_info: item,
  });
}

/** Asks for a report, draws its items, and answers only the report's head. `hasRecords` says which results lead to records. */
export async function loadPlanReport(
  params: ServerRecord & { report_id: string },
  items: string | JQuery,
  hasRecords: (result: string) => boolean,
): Promise<RequestResult> {
  const result = await request('MiraBrelService.checkDepot.QueryCheckDepotReportDetailService', params);
  if (!result.success) return { ...result, msg: result.msg || '暂无数据，点击重新获取' };
  const reply = recordOf(result.data);
  const groups = rowsOf(Vek.getVal(reply, 'reportItemsData', '1'));
  drawFindings(items, groups, {
    figures: (group) => html`<b>${text(group, 'checked_num')}</b>/${text(group, 'plan_num')}`,
    link: (item) => (hasRecords(text(item, 'RESULT')) ? '整改记录' : ''),
    open: (item) => openRecords(params.report_id, item),
  });
  if (!groups.length) $(items as string).html('<div class="nodata">暂无数据</div>');
  return { ...result, data: Vek.getVal(reply, 'reportData', '1') };
}

/** "45/50分，得分率90%" */
function pointsOf(report: ServerRecord): Markup {
  const [score, full] = [number(report, 'SCORE'), number(report, 'TOTAL_SCORE')];
  const rate = score > 0 && full > 0 && `，\u200b得分率${Vek.getFloatValue((score / full) * 100)}%`;
  return html`<b class="figure">${score}</b>/${full}分${rate}`;
}

/** Shows a report in an element of the page, in place of what was there. `plan_id` is empty for any plan. */
export async function getReportInfo(at: string | JQuery, report_id: string, plan_id = ''): Promise<void> {
  const place = draw(at as string, 'plan-report');
  const [head, items] = [place.find('.report-head').addClass('loading'), place.find('.report-items')];
  const result = await loadPlanReport({ report_id, plan_id }, items, (state) => [Result.inReview, Result.mended].includes(state));
  head.removeClass('loading');
  const report = recordOf(result.data);
  if (!result.success || !report) {
    const reason = { msg: result.msg || '暂无数据，点击重新获取' };
    return void head.append(failureBlock('nodata failed', reason, () => getReportInfo(at, report_id, plan_id)));
  }
  draw(head, 'plan-report-head', report, () => ({
    arrived: hourOf(text(report, 'IN_DATE')),
    left: hourOf(text(report, 'OUT_DATE')),
    toMend: toMendOf(report),
    hasTask: flag(report, 'IS_RECH'),
    deadline: dayOf(text(report, 'RECH_FINISH_DATE')),
  }));
  place.find('.report-score').removeClass('dn').find('.report-points').html(pointsOf(report));
}
