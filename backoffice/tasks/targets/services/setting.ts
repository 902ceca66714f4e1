/*
 * Reads and changes the daily sales targets of a store and its clerks. The sums go through asked,
 * which picks rows by store, period and a test on the clerk id, where an empty id means the store
 * as a whole. The services for stores and for clerks therefore differ mainly in the test they
 * pass. Changes first go through storeInCharge and then reach the table through spread, for an
 * amount over a period, or through setTarget, for single days.
 */
import { storeInCharge } from '../../../clerks/charge';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { round } from '../../../reports/figures';
import { sellersIn } from '../../../reports/sellers';
import { daysFrom, setTarget, spread } from '../setting';

const ofStore = 'keloBrelService.service.depotIndicator';
const ofClerks = 'keloBrelService.service.clerkIndicator';
const monthKeys = 'depot_id beg_date end_date';

/** The targets that the call asks for. `isMeant` chooses those of the store ("") or those of its clerks. */
function asked(ask: Ask, isMeant: (clerkId: string) => boolean) {
  const { db, during } = ask;
  const storeId = ask.text('depot_id');
  return db.targets.filter((row) => row.storeId === storeId && isMeant(row.clerkId) && during(row.day));
}

/**
 * Gives 0 when there are no rows.
 */
const sum = (rows: { amount: number }[]) => round(rows.reduce((all, { amount }) => all + amount, 0));
const ofWholeStore = (clerkId: string) => clerkId === '';

const clerksOf = ({ db, text }: Ask) => sellersIn(db, text('depot_id'));

/** The target of each day in the period; 0 for days without one. */
function daySums(ask: Ask, isMeant: (clerkId: string) => boolean) {
  // Holds one amount for each day, and a later row for the same day would replace an earlier one.
  // The test must therefore select the store or a single clerk, not several clerks at once.
  const byDay = new Map(asked(ask, isMeant).map(({ day, amount }) => [day, amount]));
  const { begin, end } = ask.period;
  // Goes through the days and not the rows, so that days without a target appear too.
  return daysFrom(begin, end).map((DAY) => ({ DAY, PLAN_SUMS: byDay.get(DAY) ?? 0 }));
}

service(`${ofStore}.QueryDepotIndicatorMonthSumService`, { form: 'invoke', keys: monthKeys }, (ask) =>
  sum(asked(ask, ofWholeStore)),
);

service(`${ofStore}.QueryDepotIndicatorDaySumService`, { form: 'invoke', keys: monthKeys }, (ask) => daySums(ask, ofWholeStore));

// Starts from the clerks, so one without targets is still listed, with 0.
service(`${ofClerks}.QueryDepotClerkMonthPlanListService`, { form: 'invoke', keys: monthKeys }, (ask) =>
  clerksOf(ask).map(({ id }) => ({ USER_ID: id, PLAN_SUMS: sum(asked(ask, (clerkId) => clerkId === id)) })),
);

service('com.kelo.app.service.depotzb.QueryDepotZBService3', { form: 'invoke', keys: 'depot_id date' }, (ask) => {
  const day = ask.text('date');
  // Leaves out the store's own rows and then keeps exactly the day asked for.
  const targets = asked(ask, (clerkId) => clerkId !== '').filter((row) => row.day === day);
  const user_list = clerksOf(ask).map((user) => ({
    user_id: user.id,
    user_name: user.name,
    user_img: user.photo,
    plan_sums: sum(targets.filter(({ clerkId }) => clerkId === user.id)),
  }));
  // The total is made from the listed clerks, so it agrees with the rows shown and can differ from
  // the store's own target.
  return { sum_sums: round(user_list.reduce((all, { plan_sums }) => all + plan_sums, 0)), usernum: user_list.length, user_list };
});

service(`${ofStore}.UpdateDepotIndicatorByDaysService`, { form: 'invoke', keys: `${monthKeys} plan_sums` }, (ask) => {
  const { begin, end } = ask.period;
  // The list with one empty id stands for the store as a whole, so the targets of its clerks are
  // not named here.
  spread(ask.db, storeInCharge(ask, ask.text('depot_id')).id, [''], [begin, end], ask.number('plan_sums'));
});

// Puts the store's target next to the sum for its clerks, so that a caller can compare them. Rows
// of a clerk whom clerksOf doesn't return are not in the second sum.
service(`${ofClerks}.QueryDepotClerkTotalPlanService`, { form: 'invoke', keys: monthKeys }, (ask) => ({
  DEPOT_PLAN_SUMS: sum(asked(ask, ofWholeStore)),
  CLERK_PLAN_SUMS: sum(asked(ask, (clerkId) => clerksOf(ask).some(({ id }) => id === clerkId))),
}));

service(`${ofClerks}.QueryDepotClerkPlanDetailService`, { form: 'invoke', keys: `${monthKeys} clerk_id` }, (ask) => {
  const days = daySums(ask, (clerkId) => clerkId === ask.text('clerk_id'));
  // The last row is the total, with a word in place of the date, so not every DAY can be read as a
  // day.
  return [...days, { DAY: '合计', PLAN_SUMS: round(days.reduce((all, { PLAN_SUMS }) => all + PLAN_SUMS, 0)) }];
});

service(`${ofClerks}.QueryDepotClerkListService`, { form: 'invoke', keys: 'depot_id' }, (ask) =>
  clerksOf(ask).map(({ id, name }) => ({ CLERK_ID: id, USER_NAME: name })),
);

service(`${ofClerks}.UpdateClerkPlanService`, { form: 'invoke', keys: `${monthKeys} clerk_ids plan_sums` }, (ask) => {
  const store = storeInCharge(ask, ask.text('depot_id'));
  const ids = ask.list('clerk_ids');
  // The length has its own test because `every` is true for an empty list. An unknown id has no
  // store and is refused like a clerk of another store.
  if (!ids.length || !ids.every((id) => byId(ask.db.users, id)?.storeId === store.id)) throw new Refusal('请选择本店导购');
  const { begin, end } = ask.period;
  spread(ask.db, store.id, ids, [begin, end], ask.number('plan_sums'));
});

/** Saves the daily targets of a month, for the store or for its clerks. */
const saveDays =
  (isOfClerk: boolean) =>
  (ask: Ask): void => {
    // A call without a list is treated as an empty one and changes nothing.
    const entries: { depotId: string; planSums: string; planDate: string; clerkId: string }[] = ask.json('indicList') ?? [];
    // All entries are checked before the first is written, so one bad entry means that none of
    // them is saved.
    for (const { depotId, clerkId, planSums } of entries) {
      storeInCharge(ask, depotId);
      // A clerk's target needs a clerk of that very store, while a store's target must not name a
      // clerk.
      if (isOfClerk ? byId(ask.db.users, clerkId)?.storeId !== depotId : clerkId) throw new Refusal('请选择本店导购');
      // Written as a negation so that text which isn't a number is refused too: NaN >= 0 is false.
      // A target of 0 is allowed.
      if (!(Number(planSums) >= 0)) throw new Refusal('指标不正确');
    }
    // Cuts a time off the date, because targets are kept by plain day.
    for (const { depotId, clerkId, planSums, planDate } of entries)
      setTarget(ask.db, { storeId: depotId, clerkId, day: planDate.slice(0, 10), amount: Number(planSums) });
  };

const entryKeys = 'indicList{ depotId planSums planDate clerkId }';
const save = 'mira-service-mobile/api/mobile/indicator/update';
service(`${save}/depot/indicator`, { form: 'microservice', keys: entryKeys }, saveDays(false));
service(`${save}/clerk/indicator`, { form: 'microservice', keys: entryKeys }, saveDays(true));
