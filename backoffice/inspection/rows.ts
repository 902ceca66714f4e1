/*
 * Turns the stored plans, items, results and reports into the rows that services send. Items are
 * looked up by plan and results by report, and `groupRows` and `reportRow` add them up with the
 * same helpers, so a report's total and its groups rest on the same numbers. The scores are summed
 * anew on each call from the item results. The state for filters comes from the report's
 * rectification, not from its own `state`.
 */
import type { Database } from '../server/database';
import { byId, groupBy } from '../server/lookup';
import { inCapitals } from '../server/spelling';
import { storeRow } from '../stores/rows';
import { hasTask, rectificationOf } from './rectification/state';
import type { InspectionItem, InspectionReport, ItemResult } from './tables/inspections';

const sum = (numbers: number[]) => numbers.reduce((total, one) => total + one, 0);
/**
 * Rounding before the division by 100 keeps two decimals: 2 of 3 gives 20000 / 3, rounded to 6667,
 * so 66.67. A full score of 0 gives 0 instead of dividing by zero.
 */
const percent = (score: number, full: number) => (full ? Math.round((score * 10000) / full) / 100 : 0);

export const itemsOf = (db: Database, planId: string): InspectionItem[] =>
  db.inspectionItems.filter((one) => one.planId === planId);

export const resultsOf = (db: Database, reportId: string): ItemResult[] =>
  db.itemResults.filter((one) => one.reportId === reportId);

/**
 * An unscored result adds 0 here, while `fullScoreOf` looks at items alone and still counts its
 * item in full.
 */
export const scoreOf = (results: ItemResult[]): number => sum(results.map(({ score, isScored }) => (isScored ? score : 0)));
export const fullScoreOf = (items: InspectionItem[]): number => sum(items.map(({ fullScore }) => fullScore));

/** An item of an inspection plan with its result, if the item was inspected. */
export function itemRow(item: InspectionItem, result?: ItemResult) {
  // Without a result the last spread adds nothing, so RESULT, REMARK, IMGS and VIDEO_URL are
  // missing from the row and a reader needs its own defaults. The score is then "-", which sets it
  // apart from a real 0.
  return {
    PLAN_DETAIL_ID: item.id,
    type_name: item.group,
    ITEM_NAME: item.name,
    ITEM_REMARK: item.standard,
    TOTAL_SCORE: item.fullScore,
    INTERVAL_SCORE: item.step,
    UPLOAD_IMG: item.needsPhoto ? '1' : '0',
    REPORT_ID: result?.reportId ?? 0,
    SCORE: result ? result.score : '-',
    SCORE_RATE: result ? percent(result.score, item.fullScore) : '',
    IS_SCORE: result?.isScored === false ? 0 : 1,
    ...(result && { RESULT: result.result, REMARK: result.remark, IMGS: result.photos, VIDEO_URL: result.videos }),
  };
}

/** The items of a report's plan by their groups, with the figures of each group. `isWanted` can leave out items. */
export function groupRows(db: Database, report: InspectionReport, isWanted: (result?: ItemResult) => boolean = () => true) {
  // The map is keyed by item, so each item finds its result without another search of the table.
  const results = new Map(resultsOf(db, report.id).map((one) => [one.itemId, one]));
  // `isWanted` gets undefined for an item that wasn't inspected, so a filter has to cope with
  // that.
  const items = itemsOf(db, report.planId).filter(({ id }) => isWanted(results.get(id)));
  return [...groupBy(items, ({ group }) => group)].map(([type_name, members]) => {
    // Items without a result drop out here, so `checked_num` can be lower than `plan_num`.
    const found = members.flatMap(({ id }) => results.get(id) ?? []);
    return {
      type_name,
      checked_num: found.length,
      plan_num: members.length,
      checked_score: scoreOf(found),
      sum_score: fullScoreOf(members),
      result_data: members.map((item) => itemRow(item, results.get(item.id))),
    };
  });
}

/** The names of the states by which histories can be filtered. */
export const stateNames: Record<string, string> = { 1: '待整改', 2: '待审核', 3: '整改完成', 4: '无需整改' };
/**
 * From a task's state to a key of `stateNames`. The order differs: a task in state 1 is finished
 * and becomes "3", while 2 waits for review and stays "2".
 */
const statesOfTask: Record<string, string> = { 0: '1', 2: '2', 1: '3' };

/** A report's state, as a key of `stateNames`. */
export const stateOf = (db: Database, report: InspectionReport): string =>
  hasTask(report) ? statesOfTask[rectificationOf(db, report.id).state]! : '4';

/** A report as calendars, histories and its own page show it. */
export function reportRow(db: Database, report: InspectionReport) {
  const [results, items] = [resultsOf(db, report.id), itemsOf(db, report.planId)];
  // The full score covers the whole plan, inspected or not: 40 points so far in a plan worth 100
  // give a rate of 40, even if only half of the items were checked.
  const [score, full] = [scoreOf(results), fullScoreOf(items)];
  return {
    ...inCapitals(storeRow(db, byId(db.stores, report.storeId)!)),
    REPORT_ID: report.id,
    PLAN_ID: report.planId,
    TITLE: byId(db.inspectionPlans, report.planId)!.title,
    USER_ID: report.userId,
    USER_NAME: byId(db.users, report.userId)!.name,
    SCORE: score,
    TOTAL_SCORE: full,
    SCORE_RATE: percent(score, full),
    REVIEW_SCORES: report.reviewScore,
    RECH_STATE: hasTask(report) ? rectificationOf(db, report.id).state : '',
  };
}
