// What a manager does with the clerks of her store.
import { credited, round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { readJson } from '../../server/keys';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { inCapitals } from '../../server/spelling';
import { addUser, changeUser, refuseAtTill, sentFields } from '../accounts';
import { staffInCharge, storeInCharge, userInCharge } from '../charge';
import { notifyOfRoles } from '../roleChange';
import { mainRole, recordRow } from '../rows';
import { storeRoles } from '../tables/people';

const users = 'keloBrelService.service.user';
const mobile = 'Vek.Mobile.API.dll/Vek.Mobile.API';

/** Today's sales of each clerk, by the clerk's id. */
function salesOfToday(db: Database, storeId: string): Map<string, number> {
  // A bill shared by two clerks adds to both sums, each with the part that credited gives for that
  // clerk. Clerks without a sale today have no entry, so readers must supply the 0.
  const sums = new Map<string, number>();
  const today = day();
  for (const bill of db.bills.filter((one) => one.storeId === storeId && one.soldAt.startsWith(today)))
    for (const { clerkId } of bill.clerkShares) sums.set(clerkId, (sums.get(clerkId) ?? 0) + credited(bill, clerkId));
  return sums;
}

service(
  `${users}.PageQueryDepotClerkYJService`,
  { form: 'invoke', keys: 'clerk_leave department_id pageindex pagesize' },
  (ask) => {
    const { db, text } = ask;
    const { id: storeId } = storeInCharge(ask, text('department_id'));
    const sales = salesOfToday(db, storeId);
    // A clerk_leave of 1 lists those who have left, any other value those who haven't.
    const clerks = db.users.filter(
      (user) => user.type === '2' && user.storeId === storeId && user.hasLeft === (text('clerk_leave') === '1'),
    );
    // The fields after the spread replace those of the same name in it, so CLERK_STATE goes out as
    // a number and not as the text from userRow.
    return ask.page(
      clerks.map((user) => ({
        ...inCapitals(recordRow(db, user)),
        CLERK_STATE: user.enabled ? 1 : 0,
        CLERK_STATE_NAME: user.enabled ? '启用' : '已停用',
        BILL_SSUM: round(sales.get(user.id) ?? 0),
      })),
    );
  },
);

/**
 * Returns the id it has checked, so that callers can use it inside an expression.
 */
function storeRole(id: string): string {
  if (!storeRoles.includes(id)) throw new Refusal('店铺不能分配该职位');
  return id;
}

const personKeys = 'user_name user_sex user_mobile user_code user_jobno user_hire_date user_birthday shift_id';

service(
  `${users}.UpdateClerkCreateService`,
  { form: 'invoke', keys: `${personKeys} role_id user_password department_id user_create_name` },
  (ask) => {
    const { id: storeId } = storeInCharge(ask, ask.text('department_id'));
    if (!ask.text('user_password')) throw new Refusal('密码不能为空');
    // The checked storeId and role come after the spread, so nothing in sentFields can override
    // them.
    addUser(ask.db, { ...sentFields(ask), storeId, roleIds: [storeRole(ask.text('role_id'))] }, ask.text('user_password'));
  },
);

const recordKeys = `${personKeys} user_id_card user_remark user_img user_id`;

/** When users edit their own record, the form sends no address and no role. */
service(`${users}.UpdatebyWfUserService`, { form: 'invoke', keys: [recordKeys, `${recordKeys} user_address role_id`] }, (ask) => {
  const user = userInCharge(ask, ask.text('user_id'));
  // The record shows only the main role, so the sent role is compared with that one. An empty or
  // unchanged role leaves all roles as they are.
  const [former, role] = [mainRole(user), ask.text('role_id')];
  const changes = sentFields(ask);
  if (role && role !== former) {
    // Changing a role needs this check as well as userInCharge, and it runs before anything is
    // written.
    staffInCharge(ask, user.id);
    // Only the main role is swapped: a user with roles [clerk, x] who is sent the manager role
    // ends up with [manager, x].
    changes.roleIds = [storeRole(role), ...user.roleIds.filter((id) => id !== former && id !== role)];
  }
  // This keeps the old array, not a copy. Roles must therefore be changed by assigning a new
  // array; a push into this one would go unnoticed by notifyOfRoles.
  const before = user.roleIds;
  changeUser(ask.db, user, changes);
  notifyOfRoles(ask.db, user, before);
});

/** Disables or enables an account, or records that a clerk leaves or returns. */
function changeState(ask: Ask, kind: string): void {
  // Kind 0 disables, 1 enables, 2 records that the clerk leaves and 3 that she returns. Any other
  // kind is refused at the end of the chain, before the clerk is changed.
  const { db, user: byUser, text } = ask;
  // Only enabled users can call this, so enabling their own account gains them nothing.
  const clerk = (kind === '1' ? userInCharge : staffInCharge)(ask, text('clerk_id'));
  if (clerk === byUser && kind === '0') throw new Refusal('不能停用自己的账号');
  if (clerk === byUser && kind === '2') throw new Refusal('不能为自己办理离职');
  // A leaver is checked before any field is set, so a refusal here leaves her record as it was.
  if (kind === '2') refuseAtTill(db, clerk);
  // Read the log before the user changes: its demo entries are made on first use, from the users as they are then.
  const log = db.stateChanges;
  // Cuts a time off the date: "2030-05-01 00:00:00" becomes "2030-05-01". An empty field means
  // today.
  const date = text('user_leave_date').slice(0, 10) || day();
  // If the manager got no answer and sends the same change again, it isn't logged twice.
  const last = log.filter(({ userId }) => userId === clerk.id).at(-1);
  // Only the clerk's latest entry is compared, so disabling, enabling and disabling again on one
  // day gives three entries. The state is set again even when the entry is already known.
  const isKnown = last?.kind === kind && last.date === date && last.byUserId === byUser.id;
  if (kind === '0' || kind === '1') clerk.enabled = kind === '1';
  else if (kind === '2' || kind === '3') {
    // With a leaving day of 2030-05-10, hasLeft is false on the 9th and turns true on the 10th
    // without another write, as the dates compare correctly as text. The property has no setter,
    // so assigning to hasLeft later would throw; being configurable, it can be defined anew by the
    // next call. For kind 3 it stays false.
    clerk.leftOn = kind === '2' ? date : '';
    // The day may lie ahead. Until then the clerk goes on working.
    Object.defineProperty(clerk, 'hasLeft', { get: () => kind === '2' && date <= day(), configurable: true, enumerable: true });
  } else throw new Refusal('未知的操作类型');
  if (!isKnown) log.push({ userId: clerk.id, kind, date, remark: text('remark'), byUserId: byUser.id });
}

const stateKeys = 'department_id clerk_id opr_name';
const leaveKeys = 'department_id clerk_id remark user_name user_leave_date';

// The value of stop is used as the kind, so 1 enables the account and 0 disables it, contrary to
// what the key suggests.
service(
  `${mobile}/Mobile_Update_ClerkState`,
  { form: 'invoke', keys: [`${stateKeys} stop=1`, `${stateKeys} remark stop=0`] },
  (ask) => changeState(ask, ask.text('stop')),
);
service(`${users}.UpdateClerkLeaveService`, { form: 'invoke', keys: leaveKeys }, (ask) => changeState(ask, '2'));
service(
  'MiraBrelService.clerk.UpdateClerkLeaveStateService',
  { form: 'invoke', keys: `${leaveKeys} user_id clerk_name type` },
  (ask) => changeState(ask, ask.text('type')),
);

service('MiraBrelService.clerk.QueryClerkLeaveHistoryService', { form: 'invoke', keys: 'clerk_id' }, (ask) => {
  const clerk = staffInCharge(ask, ask.text('clerk_id'));
  // The log keeps only days, so midnight is added to fill the time.
  return ask.db.stateChanges
    .filter(({ userId }) => userId === clerk.id)
    .map(({ kind, date, remark }) => ({ log_type: kind, log_date: `${date} 00:00:00`, remark }));
});

// Shifts without a begin time are left out here.
service(`${mobile}/Mobile_Output_ShiftListByDepot`, { form: 'invoke', keys: 'department_id' }, ({ db }) =>
  db.shifts.filter(({ begin }) => begin).map(({ id, name }) => ({ SHIFT_ID: id, SHIFT_NAME: name })),
);

service(`${mobile}/Mobile_Update_ClerkShift`, { form: 'invoke', keys: 'department_id clerk_id shift_id? user_name' }, (ask) => {
  const clerk = staffInCharge(ask, ask.text('clerk_id'));
  // The form may omit the shift. A missing or unknown id is refused before the assignment, so the
  // clerk keeps her former shift.
  if (!byId(ask.db.shifts, ask.text('shift_id'))) throw new Refusal('请选择班次');
  clerk.shiftId = ask.text('shift_id');
});

service(`${users}.QueryDepotByRoleService`, { form: 'invoke', keys: 'pageindex pagesize user_id' }, (ask) => {
  const held = byId(ask.db.users, ask.text('user_id'))?.roleIds ?? [];
  // A role that the store can't assign is still listed if the user holds it, so that the form
  // shows all that she has. An unknown user holds none.
  const roles = ask.db.roles.filter(({ id }) => storeRoles.includes(id) || held.includes(id));
  return ask.page(roles.map(({ id, name }) => ({ ROLE_ID: id, ROLE_NAME: name, ROLE_SEL: held.includes(id) ? '1' : '0' })));
});

/** The roles in `v1` are given, those in `v2` taken away. */
service(`${users}.UpdateDepotByRoleService`, { form: 'invoke', keys: 'v1{ user_id role_id } v2{ user_id role_id }' }, (ask) => {
  // Every row of both lists passes staffInCharge before any role changes, so one refused user
  // stops the whole request.
  const [given, taken] = [ask.params.v1, ask.params.v2].map((sent) =>
    (readJson(sent) as Record<string, string>[]).map(({ user_id, role_id }) => ({ user: staffInCharge(ask, user_id), role_id })),
  );
  // Roles already held are skipped. For the others storeRole throws instead of returning false, so
  // a role that the store can't assign also stops the request while nothing has changed.
  const added = given.filter(({ user, role_id }) => !user.roleIds.includes(role_id) && storeRole(role_id));
  // Keyed by user, so someone with several rows gets at most one notice, and none if her roles end
  // up the same.
  const before = new Map([...added, ...taken].map(({ user }) => [user, user.roleIds]));
  // Giving comes before taking, so a role sent in both lists ends up removed. Both loops assign
  // new arrays, which keeps the ones in before intact.
  for (const { user, role_id } of added) user.roleIds = [...user.roleIds, role_id];
  for (const { user, role_id } of taken) user.roleIds = user.roleIds.filter((id) => id !== role_id);
  for (const [user, roleIds] of before) notifyOfRoles(ask.db, user, roleIds);
});
