/*
 * Carries an inspector through a visit: finding a store and plan, getting the report under way,
 * scoring items, clocking in and out, and saving the report. `CheckDepotContentService` hands out
 * the report's id, and the calls that change the visit send it back and fetch the report with
 * `openReport`. Scores go to `db.itemResults`, while the state, the mending date and the clock
 * times go to the report itself. Handing in checks the stored results, so the items have to be
 * saved before it.
 */
import { askedStore } from '../../stores/staff';
import { notifyManagers } from '../../messages/tables/notifications';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import { pageOf } from '../../server/paging';
import { type Ask, Refusal, service } from '../../server/service';
import { storeRow } from '../../stores/rows';
import { taskNotice } from '../notices';
import { hasTask } from '../rectification/state';
import { emptyReport, openReport, reportUnderWay } from '../reports';
import { fullScoreOf, groupRows, itemRow, itemsOf, resultsOf, scoreOf } from '../rows';
import { distanceText, nearestStores } from '../stores';
import { keysOf } from '../whose';

const inspection = 'MiraBrelService.checkDepot';
const patrol = 'MiraBrelService.patrol';

// The stores are filtered and sorted by distance before the paging, so the first page holds the
// nearest of all matches.
service(
  `${patrol}.PageQueryPatrolDepotListService`,
  {
    form: 'invoke',
    keys: ['manage_type pageIndex pageSize loc_x loc_y search depot_ids?', 'pageIndex pageSize loc_x loc_y search'],
  },
  (ask) =>
    pageOf(ask, nearestStores(ask, ask.stores()), ({ store, distance }) => ({
      ...storeRow(ask.db, store),
      depot_distance: distanceText(distance),
    })),
);

service(
  `${patrol}.PageQueryCheckPlanListService`,
  { form: 'invoke', keys: 'pageIndex pageSize department_id search if_filter' },
  (ask) => {
    const storeId = ask.text('department_id');
    // Every plan is offered when no store is named or when `if_filter` is "1"; otherwise the plan
    // has to list the store.
    const isOpen = !storeId || ask.text('if_filter') === '1';
    const plans = ask.db.inspectionPlans.filter(
      ({ title, storeIds }) => (isOpen || storeIds.includes(storeId)) && ask.matches(title),
    );
    return pageOf(ask, plans, ({ id, title, remark }) => ({ PLAN_ID: id, TITLE: title, REMARK: remark }));
  },
);

/** The stores of a plan that the caller looks after. */
const storesOf = (ask: Ask, storeIds: string[]) => ask.stores().filter(({ id }) => storeIds.includes(id));

service(`${inspection}.PageQueryCheckPlanListService`, { form: 'invoke', keys: 'pageIndex pageSize query_search' }, (ask) => {
  const plans = ask.db.inspectionPlans.filter(({ title, remark }) => ask.matches(title, remark));
  // `sum` counts only the stores that the caller looks after: a plan for ten stores, three of them
  // hers, shows 3.
  return pageOf(ask, plans, ({ id, title, remark, storeIds }) => ({
    plan_id: id,
    title,
    remark,
    sum: storesOf(ask, storeIds).length,
  }));
});

service(
  `${inspection}.PageQueryCheckPlanDepotListService`,
  { form: 'invoke', ...keysOf('pageIndex pageSize query_search plan_id loc_x loc_y') },
  (ask) => {
    const plan = byId(ask.db.inspectionPlans, ask.text('plan_id'));
    if (!plan) throw new Refusal('巡店计划不存在');
    // Drafts and unsaved reports don't count as a last visit, only reports that were handed in.
    const dates = (storeId: string) =>
      ask.db.inspectionReports.filter((one) => one.storeId === storeId && one.state === '1').map(({ date }) => date);
    // The dates sort as text, so the last one is the latest. A store without a handed-in report
    // has none, and `last_time` is then empty. The distance goes out as a bare number here, not as
    // the text that the patrol list sends.
    return pageOf(ask, nearestStores(ask, storesOf(ask, plan.storeIds)), ({ store, distance }) => ({
      ...storeRow(ask.db, store),
      depot_distance: distance,
      last_time: dates(store.id).sort().at(-1) ?? '',
    }));
  },
);

service(`${inspection}.CheckDepotContentService`, { form: 'invoke', ...keysOf('department_id report_user plan_id') }, (ask) => {
  const { db, user, text } = ask;
  if (text('report_user') !== user.id) throw new Refusal('只能以自己的名义巡店');
  const store = askedStore(ask);
  const plan = byId(db.inspectionPlans, text('plan_id'));
  // An unknown plan makes the left side undefined, so it gets the same refusal as a plan without
  // this store.
  if (!plan?.storeIds.includes(store.id)) throw new Refusal('该店铺不在巡店计划内');
  // The caller, the store and the plan have been checked by now, so no report is asked for on
  // behalf of a call that is refused.
  const report = reportUnderWay(ask, store.id, plan.id);
  // The totals cover the whole plan from the start: after 5 of 12 items, `total_checked_num` is 5
  // and `total_plan_num` 12.
  const [results, items] = [resultsOf(db, report.id), itemsOf(db, plan.id)];
  return {
    reportMap: {
      report_id: report.id,
      in_date: report.arrivedAt,
      out_date: report.leftAt,
      total_checked_num: results.length,
      total_plan_num: items.length,
      total_checked_score: scoreOf(results),
      total_sum_score: fullScoreOf(items),
    },
    items: groupRows(db, report),
  };
});

/** The item that the call names. It has to belong to the plan of the report. */
function askedItem({ db, text }: Ask, planId: string) {
  const item = byId(db.inspectionItems, text('plan_detail_id'));
  // For an unknown id `item?.planId` is undefined and differs from any plan id, so this one test
  // refuses both unknown items and those of another plan.
  if (item?.planId !== planId) throw new Refusal('检查项不存在');
  return item;
}

service(`${inspection}.QueryReportItemsService`, { form: 'invoke', ...keysOf('plan_detail_id report_id') }, (ask) => {
  const report = openReport(ask);
  const item = askedItem(ask, report.planId);
  const found = resultsOf(ask.db, report.id).find(({ itemId }) => itemId === item.id);
  // An item that wasn't inspected has none of these four fields in its row, and the defaults turn
  // them into empty texts. The score is read from `found` instead, because `itemRow` would give
  // "-" for it.
  const { RESULT = '', REMARK = '', IMGS = '', VIDEO_URL = '' } = itemRow(item, found);
  return { remark: REMARK, score: found?.score ?? '', result: RESULT, imgs: IMGS, video_url: VIDEO_URL };
});

service(
  `${inspection}.SaveCheckDepotReportItemsService`,
  {
    form: 'invoke',
    ...keysOf(`report_id plan_detail_id type_name item_name item_remark total_score score remark upload_img result is_score?
      imgs video_url`),
  },
  (ask) => {
    const { db, text, number } = ask;
    const report = openReport(ask);
    const item = askedItem(ask, report.planId);
    const score = number('score');
    // Both ends are allowed: an item worth 10 takes 0 and 10, but not 11.
    if (score < 0 || score > item.fullScore) throw new Refusal('评分超出范围');
    // Any result but "0" is stored as passed, so the states "2" and "3" of mended items can't be
    // set by this call. Likewise only "0" in `is_score` makes an item unscored.
    const result = {
      reportId: report.id,
      itemId: item.id,
      score,
      isScored: text('is_score') !== '0',
      result: text('result') === '0' ? '0' : '1',
      remark: text('remark'),
      photos: text('imgs'),
      videos: text('video_url'),
    };
    // Saving an item again overwrites its row. This keeps one result per report and item, which
    // `CreateReportService` relies on when it compares counts.
    const found = db.itemResults.find(({ reportId, itemId }) => reportId === report.id && itemId === item.id);
    if (found) Object.assign(found, result);
    else db.itemResults.push(result);
  },
);

service(
  `${inspection}.CreateReportService`,
  { form: 'invoke', ...keysOf('report_id is_rech rech_finish_date total_score score state?') },
  (ask) => {
    const { db, text } = ask;
    const report = openReport(ask);
    const results = resultsOf(db, report.id);
    // A call without a state hands the report in.
    const state = text('state') || '1';
    // A date sent without `is_rech` "1" is dropped, since a filled `rectifyBy` would stand for a
    // task.
    const rectifyBy = text('is_rech') === '1' ? text('rech_finish_date') : '';
    // Only handing in needs every item: with 11 of 12 results, state "1" is refused and a draft
    // with "0" passes. Comparing the counts is enough because no item has two results.
    if (state === '1' && results.length < itemsOf(db, report.planId).length) throw new Refusal('存在未检查项，不允许生成报告');
    if (text('is_rech') === '1' && !rectifyBy) throw new Refusal('请选择整改完成时间');
    if (rectifyBy && !results.some(({ result }) => result === '0')) throw new Refusal('不存在待整改项，不能推送整改任务');
    // The refusals above come first, so a refused call leaves the report unchanged. `date` becomes
    // the time of this save, so saving a draft again moves it to the new day.
    Object.assign(report, { state, rectifyBy, date: now() });
    // `hasTask` and the notice are given the report itself, so they have to come after the
    // assignment to see its new state and dates.
    if (hasTask(report)) notifyManagers(db, report.storeId, taskNotice(report, report.date), report.userId);
  },
);

// The inner call runs first, so nothing is emptied if `openReport` throws.
service('mira-service-mobile/api/mobile/checkdepot/delete/report/item', { form: 'microservice', ...keysOf('report_id') }, (ask) =>
  emptyReport(ask, openReport(ask)),
);

service(`${inspection}.SignInOrOutService`, { form: 'invoke', ...keysOf('report_id type') }, (ask) => {
  const report = openReport(ask);
  // Type "0" picks the arrival and "1" the departure. For a type such as "2" the field is
  // undefined, which the next line refuses.
  const field = ({ 0: 'arrivedAt', 1: 'leftAt' } as const)[ask.text('type')];
  if (!field) throw new Refusal('未知的打卡类型');
  // The first time stays: clocking the same way twice is refused instead of overwriting it.
  if (report[field]) throw new Refusal('已打过卡');
  report[field] = now();
  return report[field];
});

/** The caller's visits to a store on which she clocked in or out. */
const signed = ({ db, user, text }: Ask) =>
  db.inspectionReports.filter(
    (one) => one.userId === user.id && one.storeId === text('department_id') && (one.arrivedAt || one.leftAt),
  );
/**
 * A visit with only a departure counts on the day of that departure. `signed` lets through only
 * visits with at least one of the two times, so the result isn't empty.
 */
const dayOf = ({ arrivedAt, leftAt }: { arrivedAt: string; leftAt: string }) => (arrivedAt || leftAt).slice(0, 10);

// Several visits on one day give that day once.
service(
  `${inspection}.QuerySignDateRecordService`,
  { form: 'invoke', keys: 'user_id department_id beg_date end_date' },
  (ask) => [...new Set(signed(ask).map(dayOf).filter(ask.during))],
);

// A visit that runs past midnight is found under the day of its arrival.
service(`${inspection}.QuerySignInOrOutRecordService`, { form: 'invoke', keys: 'user_id department_id date' }, (ask) =>
  signed(ask)
    .filter((visit) => dayOf(visit) === ask.text('date'))
    .map(({ arrivedAt, leftAt }) => ({ in_date: arrivedAt, out_date: leftAt })),
);
