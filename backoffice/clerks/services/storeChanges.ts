/*
 * Handles a clerk's move to another store in two steps. First an application is stored without a
 * decision and the receiving store's managers are notified; then that store agrees, which moves
 * the clerk, or refuses. The missing decision marks an application as open: it blocks a second one
 * for the same user, and once it is filled in, the application can't be answered again. The
 * queries show applications to either side.
 */
import { notifyManagers } from '../../messages/tables/notifications';
import type { Database } from '../../server/database';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { moveUser } from '../accounts';
import { leadsStore, staffInCharge, storeInCharge } from '../charge';
import type { StoreChange } from '../tables/applications';

const services = 'mira-service-mobile/api/mobile/storechange/app';

function changeRow(db: Database, { id, userId, fromStoreId, toStoreId, remark, at, decision }: StoreChange) {
  // A user or store that can't be found leaves its fields undefined instead of failing the whole
  // list.
  const [user, from, to] = [byId(db.users, userId), byId(db.stores, fromStoreId), byId(db.stores, toStoreId)];
  return {
    ID: id,
    USER_NAME: user?.name,
    USER_CODE: user?.code,
    OLD_DEPARTMENT_NAME: from?.name,
    OLD_DEPARTMENT_CODE: from?.code,
    NEW_DEPARTMENT_NAME: to?.name,
    NEW_DEPARTMENT_CODE: to?.code,
    REMARK: remark || undefined,
    APL_DATE: at.slice(0, 10),
    // The server sends 0 both for a refused application and for one that waits.
    AUT_STATE: decision?.isAgreed ? 1 : 0,
    AUT_REMARK: decision?.remark || null,
  };
}

/** The managers of both stores may read the application. */
function askedChange(ask: Ask): StoreChange {
  const change = byId(ask.db.storeChanges, ask.text('aplId'));
  if (!change) throw new Refusal('调店申请不存在');
  if (!leadsStore(ask, change.fromStoreId) && !leadsStore(ask, change.toStoreId)) throw new Refusal('没有权限');
  return change;
}

/** The stores that a clerk can move to: only those of the same company. */
function targetStores({ db, user }: Ask) {
  const own = byId(db.stores, user.storeId);
  // A caller without a store of her own is offered the stores of every company.
  return db.stores.filter((store) => store.kind === 'store' && store !== own && (!own || store.companyId === own.companyId));
}

service(`${services}/depot`, { form: 'microservice', keys: 'pageIndex pageSize' }, (ask) =>
  ask.page(targetStores(ask).map(({ id, name }) => ({ DEPARTMENT_ID: id, DEPARTMENT_NAME: name }))),
);

service(
  `${services}/save/apl`,
  {
    form: 'microservice',
    keys: 'newDepartmentId oldDepartmentId remark aplUserId userId',
    whose: {
      newDepartmentId: 'anybody: a clerk goes to any store of the company',
      oldDepartmentId: 'store',
      aplUserId: 'person',
    },
  },
  (ask) => {
    const { db, text, user } = ask;
    const { id: userId, storeId: fromStoreId } = staffInCharge(ask, text('userId'));
    const toStoreId = text('newDepartmentId');
    // Both tests are needed: targetStores goes by the caller's store, while fromStoreId is the
    // clerk's, and the two can differ.
    if (toStoreId === fromStoreId || !targetStores(ask).some(({ id }) => id === toStoreId)) throw new Refusal('不能调入该店铺');
    // Only an open application blocks a new one; a refused clerk may apply again.
    if (db.storeChanges.some((one) => one.userId === userId && !one.decision)) throw new Refusal('该用户已有待确认的调店申请');
    // Taken once, so that the notification refers to the stored application and bears the same
    // time.
    const [id, at] = [db.newId(), now()];
    db.storeChanges.push({
      id,
      userId,
      fromStoreId,
      toStoreId,
      remark: text('remark'),
      byUserId: user.id,
      at,
    });
    const title = `${byId(db.users, userId)!.name}申请调入本店`;
    notifyManagers(db, toStoreId, { kind: '10010', kindName: '调店申请', refId: id, title, at }, user.id);
  },
);

/** `type` 1: the clerks whom the store is asked to take; 0: the applications that the store has made. */
service(`${services}/page/query`, { form: 'microservice', keys: 'pageIndex pageSize depotId querySearch state type' }, (ask) => {
  const { db, text } = ask;
  const store = storeInCharge(ask, text('depotId'));
  // Any type other than 0 lists the requests made to the store.
  const side = text('type') === '0' ? 'fromStoreId' : 'toStoreId';
  // State 1 means decided, whether agreed or refused.
  const changes = db.storeChanges.filter((one) => one[side] === store.id && Boolean(one.decision) === (text('state') === '1'));
  // The rows are built before the search because an application holds only the user's id, not the
  // name and code to search by.
  const rows = changes.map((change) => changeRow(db, change)).filter((row) => ask.matches(row.USER_NAME, row.USER_CODE));
  return ask.page(rows.reverse());
});

service(`${services}/query`, { form: 'microservice', keys: 'aplId', whose: { aplId: 'storeChanges' } }, (ask) =>
  changeRow(ask.db, askedChange(ask)),
);

service(
  `${services}/save/log`,
  { form: 'microservice', keys: 'autState aplId autRemark? autUserId', whose: { aplId: 'storeChanges', autUserId: 'person' } },
  (ask) => {
    const change = askedChange(ask);
    // Managers of either store pass askedChange, but only the receiving store may decide.
    storeInCharge(ask, change.toStoreId);
    if (change.decision) throw new Refusal('该申请已确认');
    const isAgreed = ask.text('autState') === '1';
    const clerk = byId(ask.db.users, change.userId)!;
    // The clerk may have left or moved since the application was made. Refusing stays possible
    // then, so that the application can still be closed.
    if (isAgreed && (clerk.hasLeft || clerk.storeId !== change.fromStoreId)) throw new Refusal('该用户已不在调出店铺');
    // The move comes before the decision is written: if moveUser throws, the application stays
    // open.
    if (isAgreed) moveUser(ask.db, clerk, change.toStoreId);
    change.decision = { isAgreed, remark: ask.text('autRemark'), byUserId: ask.user.id, at: now() };
  },
);
