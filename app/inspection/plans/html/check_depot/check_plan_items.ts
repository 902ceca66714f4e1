/*
 * Shows a visit by a plan with its items, and ends it with a report. `getPlanItems` is the centre:
 * opening, pulling, the refresh event and a retry all lead to it, and it sets `report` and `items`
 * together. The totals, the offer of a task and the final report are computed from these two, so
 * they follow the last reading and not the taps since.
 */
import { $, definePage, VekApiUI } from 'core';
import { covered, failureBlock, latest, number, oneAtATime, onPull, rowsOf, text } from 'kit';
import { drawPlanItems, type PlanItem, Result } from '../../../shared/planItems';
import { createReportFooter } from '../../_reportFooter';
import { loadVisit, openClock, type ReportSummary, showTimes } from '../../_visit';

const { plan_id, department_id } = device.page.params;
const footer = createReportFooter();
let report: ReportSummary | undefined;
let items: PlanItem[] = [];
const loadLatest = latest(loadVisit);

const sum = (name: string) => items.reduce((total, item) => total + number(item, name), 0);
const hasFailures = () => items.some((item) => text(item, 'RESULT') === Result.toMend);

/** A visit whose items are rated one by one on a page of their own. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onRefreshCheckPlanInfo', page.getPlanItems);
    onPull(page.getPlanItems);
    void page.getPlanItems();
  },

  async getPlanItems(): Promise<void> {
    const visit = await covered(loadLatest());
    // Without a result from `loadLatest` the page keeps what it shows.
    if (!visit) return;
    const { content, success, msg } = visit;
    // This comes before `report` is replaced. If the server already answers the next visit, the
    // page is closing and must not draw it.
    if (footer.wasStored(content?.report)) return;
    report = content?.report;
    items = (content?.groups ?? []).flatMap((group) => rowsOf(group.result_data));
    if (!drawPlanItems('.items', content?.groups ?? [])) {
      // The server's own words appear when the request failed. A success without items gets the
      // general text.
      const reason = { msg: (!success && msg) || '暂无数据，点击重新获取' };
      $('.items').append(failureBlock('nodata failed', reason, page.getPlanItems));
    }
    // After a failed reading `report` is undefined and `items` is empty, so both the panel and the
    // footer disappear.
    $('.visit-panel').toggleClass('dn', !report);
    $('.report-footer').toggleClass('dn', !items.length);
    if (!report) return;
    showTimes(report);
    footer.offerTask(hasFailures());
  },

  openItem(info: PlanItem) {
    VekApiUI.openWindow('base', 'check_plan_item', {
      title: '巡店内容',
      content: 'html/check_depot/check_plan_item',
      plan_id,
      department_id,
      plan_detail_id: text(info, 'PLAN_DETAIL_ID'),
      report_id: text(report, 'report_id'),
      info,
      eventName: 'onRefreshCheckPlanInfo',
    });
  },

  toCheckAttendance: () => report && openClock(report),

  createReport: oneAtATime(async () => {
    if (!report) return;
    // The first unrated item is sought in the drawn list, because the footer needs an element to
    // scroll to. When all are rated it is undefined, and the footer goes on.
    const unchecked = $('.items [check="0"]')[0];
    await footer.store({
      report_id: text(report, 'report_id'),
      in_date: text(report, 'in_date'),
      out_date: text(report, 'out_date'),
      total_score: sum('TOTAL_SCORE'),
      score: sum('SCORE'),
      showUnchecked: unchecked && (() => unchecked.scrollIntoView({ block: 'center' })),
      hasFailures: hasFailures(),
    });
  }),
});
