/*
 * Shows one month's inspection figures and opens the pages behind them. The chosen filter and the
 * month are shared state: choosing either one changes it and then calls `refresh`, which reads
 * both through `getFilterDatas`. The windows opened from a row or an inspector take their
 * parameters from there too, so they get the same month and filter as the report.
 */
import { Dates, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, onNewDay, text, today } from 'kit';
import { askFilter, drawSections, keepPeriod, markPeriod, type RegionRow, showPlanned } from '../../_analysis';

const service = 'keloBrelService.serviceCkdepot';

let filter: ServerRecord = {};
const monthBack = (count: number) => dayOf(Dates.addMonths(new Date(), -count)).slice(0, 7);
/** The month that the report shows, "yyyy-MM". */
let month = () => monthBack(0);

/** Head office's report of the evaluations in its stores, for one month. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    drawSections();
    // `refresh` can be handed over bare because it uses `page`, not `this`.
    onNewDay(page.refresh);
    page.refresh();
  },

  getFilterDatas(): ServerRecord {
    const [business_unit, manage_type, area] = ['business_unit', 'manage_type', 'area'].map((name) => text(filter, name));
    return { business_unit, manage_type, area, query_date: month() };
  },

  refresh() {
    const query = page.getFilterDatas();
    showPlanned({
      totals: `${service}.QueryCKReportAnalysisTotalService`,
      regions: `${service}.QueryCKReportAreaAnalysisService`,
      query,
      inspectors: { service: `${service}.QueryCKReportOnUserAnalysisService`, query },
    });
  },

  /** This month ("0"), the last one ("1"), or a month to pick ("2"). */
  async onFilterItemClick(type: string, _isNew: boolean, tab: JQuery) {
    if (type === '2') {
      const choice = await VekApiUI.showDateChoose({ type: 'year_mon', date: `${month()}-01`, enddate: today() });
      // A picker closed without a choice should leave this empty; the return below then keeps the
      // former month and skips the request.
      const picked = dayOf(choice?.date).slice(0, 7);
      if (!picked) return keepPeriod();
      month = () => picked;
      markPeriod(tab, picked);
    } else {
      // Kept as a function, so the month is worked out at each call: "1" asked in May gives April,
      // and in June gives May. A picked month, by contrast, stays fixed.
      month = () => monthBack(Number(type));
      markPeriod(tab);
    }
    page.refresh();
  },

  async openFilter() {
    const chosen = await askFilter('html/OA/bsc_filter', filter);
    if (!Vek.isObject(chosen)) return;
    filter = chosen as ServerRecord;
    page.refresh();
  },

  openStores(name: string, title: string, { codes: { area_code, department_city_code } }: RegionRow) {
    const params = { title, content: `html/OA/${name}`, ...page.getFilterDatas(), area_code, department_city_code };
    VekApiUI.openWindow('base', name, params);
  },

  toYxDepotsList(row: RegionRow) {
    // `seen` is a count or, for 0, markup, which `Number` turns into NaN; an empty count gives 0.
    // Neither opens a window.
    if (Number(row.seen)) page.openStores('report_analysis_xy', '已巡店铺', row);
  },

  toWxDepotsList(row: RegionRow) {
    if (Number(row.missed)) page.openStores('report_analysis_wx', '未巡店铺', row);
  },

  openInspector(inspector: ServerRecord) {
    const params = { ...page.getFilterDatas(), user_id: text(inspector, 'user_id') };
    const content = 'html/OA/user_analysis_person';
    VekApiUI.openWindow('base', 'user_analysis_person', { title: '巡店人巡店列表', content, ...params });
  },
});
