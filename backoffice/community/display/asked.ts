// What a call names, as far as its caller may have to do with it.
import { askedStore, isManager, maySee } from '../../stores/staff';
import { visibleStores } from '../../server/ask';
import { byId } from '../../server/lookup';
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
 * The stores whose reports the caller judges. Head office approves. Branches audit their stores, and a store's manager
 * those of the same city, but never his own.
 */
export function judgedStores({ db, user }: Ask, kind: ReviewKind): Store[] {
  if (kind === '1') return user.type === '0' ? visibleStores(db, user) : [];
  if (user.type !== '2') return visibleStores(db, user);
  const own = byId(db.stores, user.storeId);
  const isNeighbour = (store: Store) =>
    store.kind === 'store' && store !== own && store.cityCode === own?.cityCode && store.companyId === own.companyId;
  return isManager(user) ? db.stores.filter(isNeighbour) : [];
}

const judges = (ask: Ask, kind: ReviewKind, storeId: string) => judgedStores(ask, kind).some(({ id }) => id === storeId);

export const mayRead = (ask: Ask, storeId: string): boolean => maySee(ask, storeId) || judges(ask, '0', storeId);

/** The store that the call names, whose people do the work themselves. */
export function ownStore(ask: Ask): Store {
  const store = askedStore(ask);
  if (store.id !== ask.user.storeId) throw new Refusal('只有本店人员可以操作');
  return store;
}

export function askedReport(ask: Ask): DisplayReport {
  const report = byId(ask.db.displayReports, ask.text('reportId'));
  if (!report || !mayRead(ask, report.storeId)) throw new Refusal('陈列报告不存在');
  return report;
}

/** The report that the call judges, which has to wait for just this review. */
export function judgedReport(ask: Ask): { report: DisplayReport; kind: ReviewKind } {
  const report = askedReport(ask);
  const kind = ask.text('reviewType') as ReviewKind;
  if (!judges(ask, kind, report.storeId)) throw new Refusal('没有权限');
  if (awaitedReview(report) !== kind || ask.number('reviewSequence') !== report.rounds.length)
    throw new Refusal('该报告已被处理，请刷新后再试');
  return { report, kind };
}
