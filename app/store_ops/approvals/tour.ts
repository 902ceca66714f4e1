/*
 * Describes how to open the approval pages with fitting sample data: the user, the window title,
 * the parameters and the tabs to tap. The finders search the records for a document in the state
 * that a page should show, and `opened` turns the id into the parameters that the list would pass.
 * The lookups run when a `params` function is called with the records, not when the module loads.
 * A finder without a match throws, as its result is used unchecked.
 */
import type { Openings, Records } from '../../../tools/tour';
import { day } from '../../../backoffice/server/days';

const title = '单据详情';
const manager = 'manager';

/** The parameters with which the list opens the first such document of the manager's store. */
const opened = (type: number, isWaiting: boolean, find: (db: Records) => string) => (db: Records) => ({
  p0670_id: find(db),
  flow_type: type,
  qryType: isWaiting ? '0' : '1',
  step_id_current: isWaiting ? '7101' : '',
});
/**
 * With `false` it finds a discount without an outcome, with `true` one that has an outcome. The
 * store is checked on the bill, which is joined by its id.
 */
const discount = (hasOutcome: boolean) => (db: Records) =>
  db.extraDiscounts.find(
    ({ billId, outcome }) =>
      Boolean(outcome) === hasOutcome && db.bills.some(({ id, storeId }) => id === billId && storeId === '101'),
  )!.billId;
const replenishment = (db: Records) =>
  db.stockRequests.find(
    ({ kind, state, storeId, approval }) =>
      kind === 'replenishment' && state === 'submitted' && storeId === '101' && approval === undefined,
  )!.id;
const activity = (db: Records) => db.mallActivities.find(({ storeId, approvedAt }) => storeId === '101' && !approvedAt)!.id;
const promotion = (db: Records) => db.promotionRequests.find(({ storeId, state }) => storeId === '101' && state === '不同意')!.id;

/**
 * One line whose received and closed amounts differ is enough for a day to be taken.
 */
const dayWithDifference = ({ cashClosings }: Records) =>
  cashClosings.find(
    ({ storeId, isApproved, lines }) =>
      storeId === '101' && !isApproved && lines.some(({ received, closed }) => received !== closed),
  )!.date;

export const openings: Openings = {
  'html/flow_bill/flow_bill_list': [
    { title: '单据审批', user: manager },
    { name: 'done', title: '单据审批', user: 'office', taps: ['已审批'] },
  ],
  'html/flow_bill/search_filter': { user: manager, params: { filters: { typeId: '0,160' } } },
  'html/flow_bill/flow_bill_detail': [
    { title, user: manager, params: opened(160, true, discount(false)) },
    { name: 'done', title, user: manager, params: opened(160, false, discount(true)) },
    { name: 'replenishment', title, user: manager, params: opened(0, true, replenishment) },
    { name: 'mall activity', title, user: manager, params: opened(155, true, activity) },
    { name: 'promotion', title, user: 'office', params: opened(40, false, promotion) },
  ],
  'html/depot/depot_zazh': { title: '扎帐审批', user: manager },
  'html/depot/zazh_s_details': [
    { title: '扎帐审批详情', user: manager, params: (db) => ({ query_date: dayWithDifference(db) }) },
    { name: 'approved', title: '扎帐审批详情', user: manager, params: () => ({ query_date: day(-9) }) },
  ],
};
