// Finds the records that a call names, and checks that the caller may see or change them.
import { askedStore, isManager } from '../../stores/staff';
import { visibleStores } from '../../server/ask';
import { byId } from '../../server/lookup';
import { type Caller, isStaffOf, keysWith, worksFor } from '../../server/rights';
import { type Ask, Refusal } from '../../server/service';
import type { Store } from '../../stores/tables/places';
import type { DisplayReport, DisplayTask } from './tables/displayTasks';
import { awaitedReview, type ReviewKind } from './workflow';

export function askedTask({ db, text }: Ask): DisplayTask {
  const task = byId(db.displayTasks, text('taskId'));
  if (!task) throw new Refusal('陈列任务不存在');
  return task;
}

/**
 * The stores whose reports the caller reviews. Head office approves. Branches audit their own stores, and a store's manager
 * audits the other stores of the same city.
 */
export function judgedStores({ db, user }: Caller, kind: ReviewKind): Store[] {
  if (kind === '1') return user.type === '0' ? visibleStores(db, user) : [];
  if (user.type !== '2') return visibleStores(db, user);
  const own = byId(db.stores, user.storeId);
  const isNeighbour = (store: Store) =>
    store.kind === 'store' && store !== own && store.cityCode === own?.cityCode && store.companyId === own.companyId;
  return isManager(user) ? db.stores.filter(isNeighbour) : [];
}

const judges = (caller: Caller, kind: ReviewKind, storeId: string) => judgedStores(caller, kind).some(({ id }) => id === storeId);

/** A store's reports are for the users who work there, and for those who review them. */
const mayRead = (caller: Caller, storeId: string): boolean => worksFor(caller, storeId) || judges(caller, '0', storeId);

/** True when the caller may read the report with this id, or the report with a photo or video of this id. */
function isReportFor(caller: Caller, id: string): boolean {
  const isMeant = (one: { id: string }) => one.id === id;
  const report = caller.db.displayReports.find(
    (one) =>
      one.id === id ||
      one.effects.some(isMeant) ||
      one.rounds.some(({ reviews }) => reviews.some(({ media }) => media.some(isMeant))),
  );
  return !report || mayRead(caller, report.storeId);
}

const toAll = 'anybody: head office gives one task to many stores';

export const keysOf = keysWith({
  taskId: toAll,
  itemId: toAll,
  imgId: toAll,
  reportId: isReportFor,
  report_id: isReportFor,
  effectId: isReportFor,
  reportUserId: 'person',
  departId: (caller, id) => !byId(caller.db.stores, id) || mayRead(caller, id),
});

/** The store that a call names, for work that only the store's own users may do. */
export function ownStore(ask: Ask): Store {
  const store = askedStore(ask);
  if (!isStaffOf(ask, store.id)) throw new Refusal('只有本店人员可以操作');
  return store;
}

export function askedReport(ask: Ask): DisplayReport {
  const report = byId(ask.db.displayReports, ask.text('reportId'));
  if (!report) throw new Refusal('陈列报告不存在');
  return report;
}

/** The report that a call reviews. The report has to be waiting for just this review. */
export function judgedReport(ask: Ask): { report: DisplayReport; kind: ReviewKind } {
  const report = askedReport(ask);
  const kind = ask.text('reviewType') as ReviewKind;
  if (!judges(ask, kind, report.storeId)) throw new Refusal('没有权限');
  if (awaitedReview(report) !== kind || ask.number('reviewSequence') !== report.rounds.length)
    throw new Refusal('该报告已被处理，请刷新后再试');
  return { report, kind };
}
