/*
 * Lists how the store inspection pages are opened for a tour: under each page path stands one
 * opening or a list of them, with a title and, where needed, a user, parameters and taps.
 * Parameters that depend on the data are functions of the records, so ids are looked up and not
 * written down twice. The small helpers above the list build these parameters, and several
 * openings share them.
 */
import { hasTask, rectificationOf } from '../../../backoffice/inspection/rectification/state';
import { groupRows } from '../../../backoffice/inspection/rows';
import { storeRow } from '../../../backoffice/stores/rows';
import type { Openings, Records } from '../../../tools/tour';

/**
 * The visit pages receive this id twice, as plan_id and as PLAN_ID inside info, so both come from
 * one constant.
 */
const plan_id = '601';

/** The parameters with which the home page opens a store. */
const store = (db: Records) => ({ department_id: db.stores[0].id, depot_info: storeRow(db, db.stores[0]) });
const visit = (db: Records) => ({ plan_id, info: { PLAN_ID: plan_id, TITLE: '门店日常巡检' }, ...store(db) });
/** A visit that was stored as a draft. */
const draft = (db: Records) => {
  // The lookup relies on the records holding a report in state '0'; without one, the destructuring
  // throws.
  const { planId, storeId } = db.inspectionReports.find(({ state }) => state === '0')!;
  return { plan_id: planId, department_id: storeId };
};

/** A report whose task is in this state. */
const reportIn = (state: string) => (db: Records) => ({
  report_id: db.inspectionReports.find(
    (one) => one.userId === '3003' && hasTask(one) && rectificationOf(db, one.id).state === state,
  )!.id,
});

/**
 * A further opening of the same page carries a name. Taps stand in working order: an item's row
 * comes before its score, and the toggle before the result behind it.
 */
export const openings: Openings = {
  'html/check_depot/colligation': [
    { title: '巡店管理', user: 'supervisor' },
    { name: 'records', title: '巡店管理', user: 'supervisor', taps: ['巡店记录'] },
    { name: 'free', title: '巡店管理', user: 'supervisor', taps: ['巡店记录', '.common-tab[val="1"]'] },
  ],
  'html/check_depot/colligation_plan': [
    { title: '计划巡店', user: 'supervisor', params: visit },
    {
      name: 'item',
      title: '计划巡店',
      user: 'supervisor',
      params: visit,
      taps: ['.ch-type-item > .row', '.scores > [val="4"]', '.others-toggle', '.result > [val="0"]'],
    },
  ],
  'html/check_depot/attendance': [
    { title: '巡店打卡', user: 'supervisor', params: { depot_id: '101', report_id: '1', report: {} } },
    { name: 'records', title: '巡店打卡', user: 'supervisor', params: { depot_id: '103', report: {} }, taps: ['打卡记录'] },
  ],
  'html/check_depot/report': [
    { title: '巡店报告', user: 'supervisor', params: reportIn('0') },
    { name: 'mended', title: '巡店报告', user: 'supervisor', params: reportIn('1'), taps: ['.ch-type-item:has(.tag) > .row'] },
  ],
  'html/check_depot/colligation_history': [
    { title: '巡店历史', user: 'supervisor', params: store },
    { name: 'filter', title: '巡店历史', user: 'supervisor', params: store, taps: ['筛选'] },
  ],
  'html/check_depot/colligation_plan_history': { title: '巡店历史', user: 'supervisor', params: visit },

  'html/check_depot/check_types': { title: '巡店' },
  'html/check_depot/index': [
    { title: '巡店管理', user: 'supervisor' },
    { name: 'records', title: '巡店管理', user: 'supervisor', taps: ['巡店记录'] },
  ],
  'html/check_depot/check_plan': { title: '巡店店铺', user: 'supervisor', params: { plan_id, info: { title: '门店日常巡检' } } },
  'html/check_depot/check_plan_items': { title: '巡店内容', user: 'supervisor', params: draft },
  'html/check_depot/check_plan_item': {
    title: '巡店内容',
    user: 'supervisor',
    // The id and the item come from the same draft. The item is the first row of the first group,
    // so the draft needs at least one grouped row.
    params(db) {
      const report = db.inspectionReports.find(({ state }) => state === '0')!;
      const [{ result_data }] = groupRows(db, report);
      return { report_id: report.id, info: result_data[0] };
    },
  },
};
