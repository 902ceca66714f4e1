/*
 * Plans which clerk works which shift on which day in a store, and enables or disables the plan of
 * a whole month. The enabled state links the services: shifts can be changed only while their
 * month is disabled, and QueryPlanshiftdetailService shows them only while it is enabled. Reading
 * goes through workOf, while the two writing services change db.schedules and db.enabledPlans.
 * Both of these take their store from managedStoreId, which checks the caller first.
 */
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { askedStore, isManager, personRow, staffOf } from '../../stores/staff';
import { daysOf } from '../rows';
import type { Schedule } from '../tables/shiftWork';
import { byDay, workOf } from '../work';

const web = 'com.kelo.web.service.indexAssignment';
const app = 'keloBrelService.service.indexAssignment';

/**
 * A month is enabled exactly when a line for it exists; there is no stored "disabled". `month` has
 * to be in the form yyyy-MM, since it is compared as a whole.
 */
const isEnabled = (db: Database, storeId: string, month: string) =>
  db.enabledPlans.some((plan) => plan.storeId === storeId && plan.month === month);

/**
 * join() without an argument puts commas between the names. A shift that is no longer known leaves
 * an empty place instead of failing.
 */
const namesOf = (db: Database, lines: Schedule[]) => lines.map(({ shiftId }) => byId(db.shifts, shiftId)?.name).join();

function managedStoreId(ask: Ask): string {
  // The test for managers concerns users of type '2' only; for other users, askedStore alone
  // settles the store.
  if (ask.user.type === '2' && !isManager(ask.user)) throw new Refusal('只有店长可以排班');
  return askedStore(ask).id;
}

service(`${web}.QueryPlanshiftPepleService`, { form: 'invoke', keys: 'year_num depot_id' }, (ask) => {
  const storeId = askedStore(ask).id;
  const works = workOf(ask.db, ask.text('year_num'), { storeId });
  // Starts from the staff and not from the shifts, so clerks without a shift are listed too, with
  // the state '-1'.
  return staffOf(ask.db, storeId).map((user) => {
    const own = works.filter(({ userId }) => userId === user.id);
    return { ...personRow(user), classes: namesOf(ask.db, own), state: own.length ? '0' : '-1' };
  });
});

service(`${app}.PlanshiftPeopleQueryService`, { form: 'invoke', keys: 'nowdate depot_id' }, (ask) => {
  const [storeId, month] = [askedStore(ask).id, ask.text('nowdate')];
  const works = workOf(ask.db, month, { storeId });
  // The state belongs to the month, so each planned person below carries the same value.
  const state = isEnabled(ask.db, storeId, month) ? '1' : '0';
  return daysOf(month).map((start) => {
    // The Set lists a clerk with two shifts on this day once. A day without shifts stays in the
    // answer with an empty pplist.
    const planned = new Set(works.filter(({ date }) => date === start).map(({ userId }) => userId));
    return { start, pplist: [...planned].map((user_id) => ({ user_id, state })) };
  });
});

/** The ids of the shifts that a call means: it sends their ids, or else their names. */
function askedShiftIds(ask: Ask): string[] {
  // The state '-1' asks for no shifts at all, so the service below then drops whatever the clerk
  // had that day.
  if (ask.text('state') === '-1') return [];
  // Ids win over names when a call sends both. The chosen field name serves as the key for the
  // search below.
  const [field, given] = ask.text('shiftId') ? (['id', ask.list('shiftId')] as const) : (['name', ask.list('classes')] as const);
  return given.map((one) => {
    const shift = ask.db.shifts.find((known) => known[field] === one);
    if (!shift) throw new Refusal('班次不存在');
    return shift.id;
  });
}

service(
  `${web}.AddOrDelplanshiftdetailService`,
  { form: 'invoke', keys: 'clerk_id day_num depot_id update_name classes shiftId state' },
  (ask) => {
    const { db } = ask;
    // All refusals come before the first write, so a refused call leaves the plan unchanged. Today
    // can still be planned; earlier dates can't.
    const [storeId, userId, date] = [managedStoreId(ask), ask.text('clerk_id'), ask.text('day_num')];
    if (!staffOf(db, storeId).some(({ id }) => id === userId)) throw new Refusal('该人员不在本店');
    if (date < day()) throw new Refusal('今天日期之前的排班不能修改');
    if (isEnabled(db, storeId, date.slice(0, 7))) throw new Refusal('本月排班已启用，请先停用');
    const shiftIds = askedShiftIds(ask);
    const former = workOf(db, date, { storeId, userId });
    // The sent shifts are the full wish for the day. With A and B planned and B and C sent, A is
    // dropped, B stays and C is added.
    const dropped = former.filter(({ shiftId }) => !shiftIds.includes(shiftId));
    // Clocks and make-up applications refer to a schedule by its id, so dropping such a line would
    // leave them without their shift.
    if (dropped.some(({ clocks, makeUps }) => clocks.length || makeUps.length)) throw new Refusal('该班次已有打卡记录，不能取消');
    db.schedules = db.schedules.filter((line) => !dropped.some(({ id }) => id === line.id));
    for (const shiftId of shiftIds) {
      // A shift that stays keeps its old line and id, so the clocks that belong to it remain
      // attached.
      if (!former.some((line) => line.shiftId === shiftId)) db.schedules.push({ id: db.newId(), storeId, userId, date, shiftId });
    }
  },
);

service(`${app}.PlanShiftStateUpdateService`, { form: 'invoke', keys: 'depot_id year_num mon_num create_name state' }, (ask) => {
  const { db } = ask;
  // mon_num has to come with two digits, because the month is compared with the first seven
  // characters of dates.
  const [storeId, month] = [managedStoreId(ask), `${ask.text('year_num')}-${ask.text('mon_num')}`];
  const enables = ask.text('state') === '1';
  // The app reads a month's state from its planned clerks: without any, an enabled month could never be disabled again.
  if (enables && !workOf(db, month, { storeId }).length) throw new Refusal('本月还没有排班');
  // Removing the line first makes both directions repeatable: enabling twice leaves one line, and
  // disabling a disabled month changes nothing.
  db.enabledPlans = db.enabledPlans.filter((plan) => plan.storeId !== storeId || plan.month !== month);
  if (enables) db.enabledPlans.push({ storeId, month });
});

service(`${web}.QueryPlanshiftdetailService`, { form: 'invoke', keys: 'data_time depot_id' }, (ask) => {
  const { db } = ask;
  const [storeId, month] = [askedStore(ask).id, ask.text('data_time')];
  // While the month is disabled, no shifts are read and the answer is an empty list.
  const works = isEnabled(db, storeId, month) ? workOf(db, month, { storeId }) : [];
  return db.users.flatMap((user) => {
    const days = byDay(works.filter(({ userId }) => userId === user.id));
    // Each entry of `arrange` is one date, a slash and the names of that day's shifts with commas
    // between them.
    return days.length ? { ...personRow(user), arrange: days.map(([date, lines]) => `${date}/${namesOf(db, lines)}`) } : [];
  });
});
