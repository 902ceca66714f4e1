// A visit that is under way. The server keeps one report for each inspector, store and plan.
import { $, html, type RequestResult, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { recordOf, request, rowsOf, text } from 'kit';
import { hourOf } from '../shared/hours';
import type { PlanItemGroup } from '../shared/planItems';

/** The report with its figures. */
export type ReportSummary = ServerRecord;

export interface PlanContent {
  report: ReportSummary;
  groups: PlanItemGroup[];
}

const { params } = device.page;
const { plan_id, user_id: report_user = VekApi.getLoginUser().USERID } = params;
/** The page where the inspector clocks gets the store as `depot_id`. */
const department_id = params.department_id ?? params.depot_id;

/** Loads the visit. Without `content` the server has no visit, and the result says why. */
export async function loadVisit(): Promise<RequestResult & { content?: PlanContent }> {
  const query = { department_id, report_user, plan_id };
  const result = await request('MiraBrelService.checkDepot.CheckDepotContentService', query);
  const reply = recordOf(result.data);
  const report = recordOf(Vek.getVal(reply, 'reportMap', '1'));
  if (!result.success || !report || !(Number(text(report, 'report_id')) > 0)) return result;
  return { ...result, content: { report, groups: rowsOf(Vek.getVal(reply, 'items', '1')) } };
}

/** Shows the clocked times in the panel that opens the clock. */
export function showTimes(report: ReportSummary): void {
  const times = Object.entries({ 到店: 'in_date', 离店: 'out_date' }).flatMap(([name, field]) => {
    const hour = hourOf(text(report, field));
    return hour ? html`<span>${name}：${hour}</span> ` : [];
  });
  $('.visit-times').html(html`${times}`);
}

export function openClock(report: ReportSummary): void {
  const report_id = text(report, 'report_id');
  const params = { plan_id, depot_id: department_id, report_id, report, eventName: 'onRefreshCheckPlanInfo' };
  VekApiUI.openWindow('base', 'check_plan_attendance', { title: '巡店打卡', content: 'html/check_depot/attendance', ...params });
}
