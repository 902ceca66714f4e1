/*
 * Shows the inspection plans on one tab and a calendar of the user's own reports on the other. A
 * plan opens the page with its stores. A day chosen in the calendar fills the list of that day's
 * reports, and each of these opens by its id. What the calendar loads also supplies the counts
 * beside the user.
 */
import { $, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, list, type List, number, recordOf, text } from 'kit';
import { createRecordCalendar } from '../../../shared/recordCalendar';
import { openReport } from '../../../shared/records';
import { storeName } from '../../../shared/stores';

type InspectionPlan = ServerRecord;
/** A report of the chosen day. */
type PlanReportRecord = ServerRecord;

const user = VekApi.getLoginUser();
const { USERID: user_id } = user;
const services = 'MiraBrelService.checkDepot';
/**
 * Undefined until ready has made the list. The tabs are made earlier and may already call back,
 * hence the optional calls.
 */
let plans: List<InspectionPlan> | undefined;

const calendar = createRecordCalendar({
  ask: ({ start, end }) => ({
    service: `${services}.QueryMyCheckRecordService`,
    params: { user_id, begin_time: start, end_time: end },
  }),
  // The arrow functions put off the use of page, which is declared further down. Handing over
  // page.getUserDateCheck itself would throw while the module loads.
  showDay: (day) => page.getUserDateCheck(day),
  loaded: (data) => page.showUser(data),
});

/** The inspection plans, which lead to their stores, and what the inspector has inspected. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Draws the user at once, with "-" for both counts, until the calendar has data.
    page.showUser(undefined);
    // The first tab is chosen before there is a list. The list then loads by itself.
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: [{ name: '计划巡店' }, { name: '巡店记录' }],
      // Index 1 is 巡店记录. Either tab asks for its data anew when tapped.
      onTabClick: (tab) => ($(tab).index() === 1 ? void calendar.show() : plans?.reload()),
    });
    plans = list({
      service: `${services}.PageQueryCheckPlanListService`,
      at: '.plans',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, search: query_search }) => ({ pageIndex, pageSize, query_search }),
      fields: (plan) => ({ count: number(plan, 'sum') }),
    });
    // Only the tab in view is renewed. The other one catches up when it is tapped, because
    // onTabClick loads it again.
    VekApiUI.addEventCallback('onCreateCheckReport', () => ($('.calendar').is(':visible') ? calendar.show() : plans?.reload()));
  },

  toPlanDetail(info: InspectionPlan) {
    const params = { title: '巡店店铺', plan_id: text(info, 'plan_id'), info, eventName: '' };
    VekApiUI.openWindow('base', 'check_plan', { content: 'html/check_depot/check_plan', ...params });
  },

  /** Shows the user with the counts of the shown month. Unknown counts are shown as "-", not as 0. */
  showUser(data: unknown) {
    const counts = recordOf(Vek.getVal(recordOf(data), 'reportCount', '1'));
    const count = (name: string) => (data === undefined ? '-' : number(counts, name));
    draw('.user', 'user', { ...user, stores: count('deport_count'), visits: count('report_count') });
  },

  // Each chosen day sets up the list at the same place again, with that day fixed in its query.
  getUserDateCheck(date_time: string) {
    list({
      service: `${services}.QueryReportByDateService`,
      at: '.records',
      row: 'report',
      query: { user_id, date_time },
      fields: (report: PlanReportRecord) => ({
        store: storeName(report),
        score: number(report, 'SCORE'),
        full: number(report, 'TOTAL_SCORE'),
        rate: number(report, 'SCORE_RATE'),
      }),
    });
  },

  openReport(report: PlanReportRecord) {
    const id = text(report, 'REPORT_ID');
    if (id) openReport(id, '巡店报告详情');
  },
});
