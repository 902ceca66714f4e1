import { Dates, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, text, today } from 'kit';
import { askFilter, drawSections, keepPeriod, markPeriod, type RegionRow, showPlanned } from '../../_analysis';

const service = 'keloBrelService.serviceCkdepot';

let filter: ServerRecord = {};
/** yyyy-MM */
let query_date = today().slice(0, 7);

/** What head office sees of a month's evaluations in its stores. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    drawSections();
    page.refresh();
  },

  getFilterDatas(): ServerRecord {
    const [business_unit, manage_type, area] = ['business_unit', 'manage_type', 'area'].map((name) => text(filter, name));
    return { business_unit, manage_type, area, query_date };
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

  /** This month ("0"), the last one, or one to pick. */
  async onFilterItemClick(type: string, _isNew: boolean, tab: JQuery) {
    if (type === '2') {
      const choice = await VekApiUI.showDateChoose({ type: 'year_mon', date: `${query_date}-01`, enddate: today() });
      const month = dayOf(choice?.date).slice(0, 7);
      if (!month) return keepPeriod();
      query_date = month;
      markPeriod(tab, month);
    } else {
      query_date = dayOf(Dates.addMonths(new Date(), -Number(type))).slice(0, 7);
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
