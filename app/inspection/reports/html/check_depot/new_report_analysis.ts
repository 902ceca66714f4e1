/*
 * Draws the inspection report in two forms, planned and free, from state shared in this module:
 * the type, the filter, the plan and the period. A new choice changes one of these and then calls
 * `refresh`, which builds the query with `getFilterDatas` and loads the matching sections. The
 * windows behind a figure start from the same query. `service`, `ofCompany` and `askFilter` are
 * called through `page`, so that `changePage` can replace them for another edition.
 */
import { $, Dates, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { covered, oneAtATime, onNewDay, request, rowsOf, text } from 'kit';
import { askFilter, drawSections, keepPeriod, markPeriod, type RegionRow, showFree, showPlanned } from '../../_analysis';

const { USERID: user_id } = VekApi.getLoginUser();
const checks = 'MiraBrelService.checkDepot';
const patrol = 'MiraBrelService.patrol';

/** "1" for inspections by a plan, "2" for free ones. */
let report_type = '1';
let filter: ServerRecord = {};
let plan: ServerRecord | undefined;
let plans: ServerRecord[] | undefined;
/**
 * With a count of 1, a day in March gives the range of February.
 */
const monthBack = (count: number) => Dates.getCurMonthRange(Dates.addMonths(new Date(), -count));
/**
 * A function and not a fixed range, so that "this month" is worked out anew at each refresh, also
 * when `onNewDay` fires after the turn of a month.
 */
let period = (): Dates.DayRange => monthBack(0);
/** The days that the user has picked last. The picker begins with them. */
let ownDays: Dates.DayRange | undefined;

/**
 * The report of head office and the branches about the inspections of their stores, with everything that lies behind the figures.
 */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    drawSections();
    onNewDay(() => page.refresh());
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: [
        { name: '计划巡店', attr: { type: 1 } },
        { name: '自由巡店', attr: { type: 2 } },
      ],
      onTabClick: (tab) => page.chooseType($(tab).attr('type')!),
    });
  },

  chooseType(type: string) {
    report_type = type;
    $('.plan').toggleClass('dn', type !== '1');
    page.refresh();
  },

  /** In another edition, other services answer the same by retail companies. */
  service: (name: string) => name,

  /** In that edition, the stores behind a row are those of one company. */
  ofCompany: (_dealer_id: string): ServerRecord => ({}),

  getFilterDatas(): ServerRecord {
    const of = (name: string) => text(filter, name);
    const { start: beg_date, end: end_date } = period();
    return {
      business_unit: of('business_unit'),
      manage_type: of('manage_type'),
      dealer_ids: of('dealer_id'),
      area: of('area'),
      beg_date,
      end_date,
      plan_id: text(plan, 'PLAN_ID'),
    };
  },

  refresh() {
    const query = page.getFilterDatas();
    if (report_type === '1') {
      showPlanned({
        totals: page.service(`${checks}.QueryManagerReportAnalysisTotalService`),
        regions: page.service(`${checks}.QueryManagerReportAreaAnalysisService`),
        query,
        inspectors: { service: page.service(`${checks}.PageQueryManagerUserAnalysisService`), query, pageSize: 30 },
      });
    } else {
      // `getFilterDatas` leaves out the logged-in user, whom the queries for free inspections need
      // as well.
      const own = { ...query, user_id };
      showFree({
        regions: page.service(`${patrol}.QueryManagerPatrolReportByAreaService`),
        query: own,
        inspectors: {
          service: page.service(`${patrol}.PageQueryManagerPatrolReportByPersonService`),
          query: own,
          pageSize: 10000,
        },
      });
    }
  },

  /** This month ("0"), the last one ("1"), or days of the user's own ("2"). */
  onFilterItemClick(type: string, _isNew: boolean, tab: JQuery) {
    if (type === '2') return void page.chooseDays(tab);
    period = () => monthBack(Number(type));
    markPeriod(tab);
    page.refresh();
  },

  async chooseDays(tab: JQuery) {
    const { start, end } = ownDays ?? period();
    const choice = await VekApiUI.showDateChoose({ type: 'date', range: '1', range_start: start, range_end: end });
    // A choice with a start sets new days. One without a start keeps the old period but still
    // refreshes, and no choice at all changes nothing. A missing end means a single day: a start
    // of 2024-05-03 alone gives 2024-05-03 to 2024-05-03.
    if (!choice?.start) keepPeriod();
    else {
      const days = (ownDays = { start: choice.start, end: choice.end || choice.start });
      period = () => days;
      markPeriod(tab, `${days.start}～${days.end}`);
    }
    if (choice) page.refresh();
  },

  choosePlan: oneAtATime(async () => {
    // The plans are asked for once and then kept. A failure leaves `plans` undefined, so the next
    // tap tries again.
    if (!plans) {
      const { success, msg, data } = await covered(request('MiraBrelService.checkdepot.QueryFilterPlanService'));
      if (!success) return void VekApiUI.showToast(msg || '获取巡店计划列表失败');
      plans = [{ PLAN_ID: '', TITLE: '不限' }, ...rowsOf(data)];
    }
    const choice = await VekApiUI.showMiddleMenu<ServerRecord>({
      textTitle: '请选择巡店计划',
      textData: plans,
      valueName: 'PLAN_ID',
      valueTextName: 'TITLE',
      textDefault: text(plan, 'PLAN_ID'),
    });
    if (!choice?.value) return;
    plan = choice.value;
    $('.plan > b').text(text(plan, 'TITLE'));
    page.refresh();
  }),

  openFilter: () => void page.askFilter(filter).then(page.setFilter),

  askFilter: (filters: ServerRecord) => askFilter('html/check_depot/new_bsc_filter', filters),

  setFilter(chosen: unknown) {
    // Without an object the old filter stays and nothing reloads. That happens, for instance, when
    // the other edition's `askFilter` can't load its choices and returns nothing.
    if (!Vek.isObject(chosen)) return;
    filter = chosen as ServerRecord;
    page.refresh();
  },

  /** Opens the stores behind a figure, or those of one inspector. */
  openBehind(name: string, title: string, more: ServerRecord) {
    const content = `html/check_depot/${name}`;
    // `more` is spread last, so the codes of the tapped row win over filter values of the same
    // name.
    VekApiUI.openWindow('base', name, { title, content, ...page.getFilterDatas(), ...more });
  },

  toYxDepotsList({ seen, codes }: RegionRow) {
    // A figure of 0 opens no window.
    if (Number(seen)) page.openBehind('new_report_analysis_xy', '已巡店铺', { ...codes, report_type });
  },

  toWxDepotsList({ missed, codes }: RegionRow) {
    if (Number(missed)) page.openBehind('new_report_analysis_wx', '未巡店铺', codes);
  },

  // Takes `dealer_id` out of the row's codes and gives it back only through `ofCompany`. By
  // default the row's company is therefore left out, while the other edition sends it.
  openStoresToMend({ codes: { dealer_id, ...place } }: RegionRow) {
    page.openBehind('new_report_analysis_xy', '整改店铺', { ...place, ...page.ofCompany(dealer_id), report_type });
  },

  openInspector(inspector: ServerRecord) {
    const who = { user_id: text(inspector, 'user_id'), ...page.ofCompany(text(inspector, 'dealer_id')) };
    page.openBehind('new_user_analysis_person', '巡店人巡店列表', { ...who, report_type });
  },
});
