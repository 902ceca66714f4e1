/*
 * Tells a tour of the app how to open each report page: as which user, in which edition, under
 * which title, with which parameters and after which taps. `openings` is keyed by the page's path,
 * and a page with several views has a list whose further entries carry a `name`. Where a page
 * needs ids that belong together, its `params` is a function that looks them up in the database's
 * records, so the page has something to show.
 */
import { day } from '../../../backoffice/server/days';
import { storeRow } from '../../../backoffice/stores/rows';
import type { Openings, Records } from '../../../tools/tour';

const office = 'office';
/**
 * The last 60 days, worked out once when the module is loaded.
 */
const [beg_date, end_date] = [day(-60), day()];
/**
 * The month, as year and month, of the third-last evaluation log that was committed. Logs without
 * `committedAt` are left out first, and with fewer than three committed ones this throws.
 */
const lastMonth = (db: Records) =>
  db.evaluationLogs
    .filter(({ committedAt }) => committedAt)
    .at(-3)!
    .committedAt.slice(0, 7);

/** The inspector who was last at a store, and when. */
function visit(db: Records) {
  // Takes the first report in state "1", so the order of the records decides which visit is shown.
  // Without such a report the destructuring throws.
  const { userId, storeId, date, id } = db.inspectionReports.find(({ state }) => state === '1')!;
  // The first ten characters of the time are its day, which is what the calendar page gets.
  return { user_id: userId, department_id: storeId, date: date.slice(0, 10), id };
}

/**
 * Leads to the same calendar page as `visit`, but `report_type` "2" turns it to free findings. At
 * least one question must exist.
 */
function finding(db: Records) {
  const { createdBy, storeId, createdAt } = db.patrolQuestions[0];
  return { user_id: createdBy, department_id: storeId, date: createdAt.slice(0, 10), report_type: '2' };
}

/** A visit of an inspector to a store, with one of its evaluations. */
function evaluated(db: Records) {
  // The second-last committed log, so at least two are needed.
  const { id: log_id, userId, storeId, committedAt } = db.evaluationLogs.filter((one) => one.committedAt).at(-2)!;
  const { name: depotName, code: depotCode } = db.stores.find(({ id }) => id === storeId)!;
  // The evaluation must belong to that log and have photos, so that the detail page has some to
  // show. If the log has none, this throws.
  const { itemId: item_id } = db.evaluations.find(({ logId, photos }) => logId === log_id && photos)!;
  const { name } = db.evaluationItems.find(({ id }) => id === item_id)!;
  const date = committedAt.slice(0, 10);
  // One set of parameters serves two pages: the calendar and the detail of a single evaluation,
  // which needs the log and the item.
  return { user_id: userId, department_id: storeId, depotName, depotCode, date, log_id, item_id, name };
}

export const openings: Openings = {
  'html/check_depot/new_report_analysis': [
    { title: '巡店报表', user: office, taps: ['上月'] },
    { name: 'free', title: '巡店报表', user: office, taps: ['自由巡店', '上月'] },
    { name: 'companies', title: '巡店报表', user: office, edition: 'tkw', taps: ['上月'] },
  ],
  'html/check_depot/new_bsc_filter': { user: office, params: { filters: { area: 'E,W' } } },
  'html/check_depot/new_report_analysis_wx': { title: '未巡店铺', user: office, params: { beg_date: end_date, end_date } },
  'html/check_depot/new_report_analysis_xy': [
    { title: '已巡店铺', user: office, params: { beg_date, end_date } },
    { name: 'free', title: '整改店铺', user: office, params: { beg_date, end_date, report_type: '2' } },
  ],
  'html/check_depot/new_user_analysis_person': [
    { title: '巡店人巡店列表', user: office, params: { user_id: '3003', beg_date, end_date } },
    { name: 'free', title: '巡店人巡店列表', user: office, params: { user_id: '3003', beg_date, end_date, report_type: '2' } },
  ],
  'html/check_depot/new_user_repot_analysis': [
    { title: '巡店报告', user: office, params: visit },
    { name: 'free', title: '整改任务记录', user: office, params: finding },
  ],

  'html/OA/report_analysis': { title: '巡店报告', user: office, edition: 'wum', taps: ['上月'] },
  'html/OA/bsc_filter': { user: office, edition: 'wum' },
  'html/OA/report_analysis_wx': { title: '未巡店铺', user: office, edition: 'wum', params: { query_date: day().slice(0, 7) } },
  'html/OA/report_analysis_xy': {
    title: '已巡店铺',
    user: office,
    edition: 'wum',
    // The month depends on the records, so it can't be a fixed value as in the entry above.
    params: (db) => ({ query_date: lastMonth(db) }),
  },
  'html/OA/user_analysis_person': { title: '巡店人巡店列表', user: office, edition: 'wum', params: { user_id: '3003' } },
  'html/OA/user_repot_analysis': { title: '巡店报告', user: office, edition: 'wum', params: evaluated },
  'html/OA/user_score_dateil': { title: '巡店评价详情', user: office, edition: 'wum', params: evaluated },

  'html/depot/inspection_records': [
    { title: '巡店查询', user: office, edition: 'wum' },
    { name: 'people', title: '巡店查询', user: office, edition: 'wum', taps: ['按人', '本年'] },
    { name: 'days', title: '巡店查询', user: office, edition: 'wum', taps: ['按日期'] },
  ],
  'html/depot/depot_report': { title: '巡店报表', user: 'manager' },

  'html/depot/summary_month_add': { title: '店长月总结', user: 'manager', params: { rightBtnText: '记录' } },
  'html/depot/summary_month': [
    { title: '店长月总结记录', user: 'manager' },
    {
      name: 'store',
      title: '店长月总结查询',
      user: office,
      // The page gets the store's whole row besides its id, built by `storeRow` from the same
      // store, so the two can't disagree.
      params: (db) => ({ depot_id: db.stores[0].id, depotInfo: storeRow(db, db.stores[0]) }),
    },
  ],
  'html/depot/summary_month_search': { title: '月总结查询', user: office },
};
