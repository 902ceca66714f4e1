/*
 * Offers nearby stores on one tab and the inspector's past visits on the other. The stores come
 * from a list that a filter by type narrows, and from a store she goes on to a plan, a free visit
 * or the history. The past visits come from a calendar: `kind` decides which service it asks and
 * which list a day opens. `kind` and `manage_type` are read at the time of each request, so a
 * change takes effect with the next loading.
 */
import { $, Brel, definePage, html, isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, list, type List, number, oneAtATime, rowsOf, text } from 'kit';
import { nearbyStores } from '../../../shared/nearbyStores';
import { createRecordCalendar } from '../../../shared/recordCalendar';
import { openQuestion, openReport, scoresOf, stateOf, stateTag } from '../../../shared/records';
import { plainName, storeName } from '../../../shared/stores';

/** A store near the inspector. */
type PatrolStore = ServerRecord;
/** A report of the chosen day. */
type PlanReportRecord = ServerRecord;

const { USERID: user_id, DEPARTID } = VekApi.getLoginUser();
/**
 * Stands for no filter, both here and in the requests.
 */
const any = '-2';
const rectificationStates: Record<string, string> = { 0: '待整改', 1: '整改完成', 2: '待审核' };

/** Which reports the calendar shows: "0" for those by a plan, "1" for free ones. */
let kind = '0';
let manage_type = any;
let stores: List<PatrolStore> | undefined;

/**
 * Widens days to full seconds. With one argument the span covers that single day, from 00:00:00 to
 * 23:59:59.
 */
const whole = (day: string, last = day) => ({ beg_date: `${day} 00:00:00`, end_date: `${last} 23:59:59` });

const calendar = createRecordCalendar({
  // The service for plans takes bare days, the one for free visits takes times. That is why
  // `whole` wraps just the second.
  ask: ({ start, end }) =>
    kind === '0'
      ? { service: 'MiraBrelService.checkDepot.QueryMyCheckRecordService', params: { user_id, begin_time: start, end_time: end } }
      : { service: 'MiraBrelService.patrol.QueryPatrolRecordService', params: { user_id, ...whole(start, end) } },
  showDay: (day) => (kind === '0' ? page.listReports(day) : page.listQuestions(day)),
});

/**
 * Called without a type it removes the filter. `stores` is still undefined when the first tab is
 * chosen during `ready`, and then there is nothing to reload.
 */
function setFilter(type = any): void {
  manage_type = type;
  $('.input-btn').toggleClass('text-accent', type !== any);
  stores?.reload();
}

/** An inspector's home page: the stores near her, each to be inspected by a plan or freely, and what she has inspected. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInputSlide: false });
    // The first tab is chosen before there is a list. The list then loads by itself.
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: [{ name: '巡店' }, { name: '巡店记录' }],
      onTabClick: (tab) => ($(tab).index() === 1 ? void calendar.show() : page.doSearch()),
    });
    stores = nearbyStores({
      service: 'MiraBrelService.patrol.PageQueryPatrolDepotListService',
      at: '.stores',
      // Someone who belongs to a store gets her own store's id added to the query.
      params: () => ({ manage_type, ...(isStoreUser() && { depot_ids: DEPARTID }) }),
      fields: (store) => ({
        name: plainName(store),
        distance: text(store, 'depot_distance').replace('米', 'm').replace('公里', 'km'),
      }),
    });
    // Redraws after a new report if the calendar is in view. Otherwise nothing is needed, since
    // choosing its tab calls `show` anyway.
    VekApiUI.addEventCallback('onCreateCheckReport', () => $('.calendar').is(':visible') && calendar.show());
  },

  /** Takes the filter away, so that the search covers all kinds of stores again. */
  doSearch: () => setFilter(),

  chooseFilter: oneAtATime(async () => {
    // A type without an id or a name can't be offered and is dropped. If none is left, this counts
    // as a failure.
    const types = (await covered(Brel.getDepotManageType())).flatMap((type) => {
      const [value, name] = [text(type, 'manage_typeId'), text(type, 'manage_name')];
      return value && name ? { value, name } : [];
    });
    if (!types.length) return void VekApiUI.showToast('获取店铺经营类型失败');
    const answer = await Brel.chooseRightSlideFilters({
      filterName: 'colligationFilter',
      items: [{ code: 'manage_type', name: '经营类型', items: types }],
      selectFilters: { manage_type: manage_type === any ? '' : manage_type },
    });
    // Closing the panel without an answer keeps the present filter. An answer without a type
    // removes it.
    if (answer) setFilter(text(answer, 'manage_type') || any);
  }),

  async choosePlan(store: PatrolStore) {
    const department_id = text(store, 'department_id');
    // The page size is so large that one request brings all plans, because the menu doesn't load
    // further pages.
    const { success, msg, data } = await covered(Brel.checkDepot.getDepotCheckPlans({ department_id, pageSize: 10000000 }));
    if (!success) return void VekApiUI.showToast(msg || '查询数据失败');
    const info = (
      await VekApiUI.showMiddleMenu<ServerRecord>({
        textTitle: '选中巡店计划',
        textData: rowsOf(data),
        valueName: 'PLAN_ID',
        valueTextName: 'TITLE',
      })
    )?.value;
    if (!info) return;
    const params = { title: '计划巡店', plan_id: text(info, 'PLAN_ID'), info, department_id, depot_info: store };
    VekApiUI.openWindow('base', 'colligation_plan', { content: 'html/check_depot/colligation_plan', ...params });
  },

  openFree: (store: PatrolStore) => page.openStore(store, 'colligation_check', '自由巡店'),
  openHistory: (store: PatrolStore) => page.openStore(store, 'colligation_history', '巡店历史'),

  // `name` serves both as the window's name and as the page's file name, so the two must be the
  // same.
  openStore(depot_info: PatrolStore, name: string, title: string) {
    const department_id = text(depot_info, 'department_id');
    VekApiUI.openWindow('base', name, { title, content: `html/check_depot/${name}`, department_id, depot_info });
  },

  // `kind` has to change before `show`, because the calendar reads it when it asks and again when
  // it opens a day.
  onKindClick(value: string) {
    kind = value;
    // In another element no late answer can draw records of the former kind.
    $('.records').replaceWith('<div class="list records loading">');
    void calendar.show();
  },

  listReports(date_time: string) {
    list({
      service: 'MiraBrelService.checkDepot.QueryReportByDateService',
      at: '.records',
      row: 'report',
      query: { user_id, date_time },
      // A state of "0" reads 待整改. A state that the table doesn't know, or none at all, reads 无需整改.
      // The zero-width space lets a long line break before the rate.
      fields: (report: PlanReportRecord) => ({
        store: storeName(report),
        state: stateTag(rectificationStates[text(report, 'RECH_STATE')] ?? '无需整改'),
        result: html`${scoresOf(report)}，\u200b得分率${number(report, 'SCORE_RATE')}%`,
      }),
    });
  },

  listQuestions(day: string) {
    list({
      service: 'MiraBrelService.patrol.QueryPatrolQuestionByDateService',
      at: '.records',
      row: 'question',
      query: { user_id, ...whole(day) },
      fields: (question) => ({ state_tag: stateOf(question) }),
    });
  },

  openReport(report: PlanReportRecord) {
    // A record without an id has no report to open, so the tap does nothing.
    const id = text(report, 'REPORT_ID');
    if (id) openReport(id, '巡店报告详情');
  },

  openQuestion: (question: ServerRecord) => openQuestion(question),
});
