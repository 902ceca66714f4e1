/*
 * Records the numbers of customers that clerks count at the door, deletes such records, and lists
 * or sums them by day, clerk and time slot. All services share `db.entries`, where a time is text
 * with the date in the first ten characters and the hour after the blank. Filters, groups and
 * sorting cut or compare that text directly, so they rely on the format that is checked when an
 * entry is added.
 */
import { askedStore } from '../../../stores/staff';
import { userInCharge } from '../../../clerks/charge';
import { day } from '../../../server/days';
import { byId, groupBy } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { enteredIn, isInSlot, slotOf } from '../counting';

const procedures = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const visits = 'mira-service-mobile/api/mobile/entershop';

/**
 * Comparing as text gives the order of time because every part has a fixed width: "09:30:00" comes
 * before "10:05:00".
 */
const latestFirst = (one: { at: string }, other: { at: string }) => other.at.localeCompare(one.at);

/** The customers whom a clerk has counted in the store on the asked day. */
function entriesAsked(ask: Ask) {
  const { db, text } = ask;
  const [storeId, clerkId] = [askedStore(ask).id, userInCharge(ask, text('clerk_id')).id];
  // The filter makes a new array, so sorting it leaves the order of the table alone.
  return db.entries
    .filter((entry) => entry.storeId === storeId && entry.clerkId === clerkId && entry.at.startsWith(text('enter_date')))
    .sort(latestFirst);
}

const ofDay = { form: 'invoke', keys: 'department_id clerk_id enter_date' } as const;

service(`${procedures}/Mobile_Output_EnterNumByDate`, ofDay, (ask) => [{ ENTER_NUMBER: enteredIn(entriesAsked(ask)) }]);

service(`${procedures}/Mobile_Output_EnterDataByDate`, { ...ofDay, keys: `pageindex pagesize ${ofDay.keys}` }, (ask) =>
  pageOf(ask, entriesAsked(ask), ({ id, at, count }) => ({ ENTER_ID: id, ENTER_DATE: at, ENTER_NUMBER: count }), 0),
);

service(
  `${procedures}/Mobile_Input_EnterData`,
  { form: 'invoke', keys: 'clerk_id department_id enter_date enter_num opr_name' },
  (ask) => {
    const { db, text, number } = ask;
    const [at, count] = [text('enter_date'), number('enter_num')];
    const [storeId, clerkId] = [askedStore(ask).id, userInCharge(ask, text('clerk_id')).id];
    // Also refuses input that isn't a number, since NaN is no integer, as well as zero, negative
    // and fractional counts.
    if (!Number.isInteger(count) || count < 1) throw new Refusal('进店人数不正确');
    // The pattern keeps date and hour at the positions where other code cuts them out, and the
    // second test ties the entry to the current day.
    if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(at) || !at.startsWith(day())) throw new Refusal('只能登记当天的进店人数');
    db.entries.push({ id: db.newId(), storeId, clerkId, at, count });
  },
);

service(
  `${procedures}/Mobile_Delete_EnterDataById`,
  { form: 'invoke', keys: 'enter_id', whose: { enter_id: 'entries' } },
  (ask) => {
    const { db, text } = ask;
    const entry = byId(db.entries, text('enter_id'));
    if (!entry) throw new Refusal('登记记录不存在');
    // The result isn't needed. The call stands before the removal so that a refusal for the
    // entry's clerk leaves the entry in place.
    userInCharge(ask, entry.clerkId);
    // The entry must come from this very array: for a copy, `indexOf` would give -1 and `splice`
    // would remove the last entry instead.
    db.entries.splice(db.entries.indexOf(entry), 1);
  },
);

const ofPeriod = { form: 'microservice', period: ['startDate', 'endDate'] as [string, string] } as const;

service(`${visits}/page/sum`, { ...ofPeriod, keys: 'pageIndex pageSize depotId clerkId startDate endDate' }, (ask) => {
  const { db, text } = ask;
  const storeId = askedStore(ask).id;
  const entries = db.entries.filter((entry) => entry.storeId === storeId && ask.during(entry.at));
  // If the store counted 10 customers and the named clerk 4 of them, ECSUM is 10 and ESUM is 4.
  const sums = (some: typeof entries) => ({
    ECSUM: enteredIn(some),
    ESUM: enteredIn(some.filter(({ clerkId }) => clerkId === text('clerkId'))),
  });
  const days = groupBy(entries, ({ at }) => at.slice(0, 10));
  // Latest day first. Days without any entry have no row.
  const rows = [...days]
    .sort(([one], [other]) => other.localeCompare(one))
    .map(([date, some]) => ({ ENTER_DATE: date, ...sums(some) }));
  // The summary is made from all entries of the period, not just from the rows on the current
  // page.
  return { ...ask.page(rows), summary: sums(entries) };
});

service(
  `${visits}/page/detail`,
  { ...ofPeriod, keys: 'pageIndex pageSize depotId clerkIds timeType startDate endDate' },
  (ask) => {
    const { db, list } = ask;
    const [storeId, clerkIds] = [askedStore(ask).id, list('clerkIds')];
    // An empty list of clerks means everybody in the store.
    const entries = db.entries.filter(
      (entry) =>
        entry.storeId === storeId &&
        ask.during(entry.at) &&
        isInSlot(ask, entry.at) &&
        (!clerkIds.length || clerkIds.includes(entry.clerkId)),
    );
    // The key has no date, so entries of several days in the same slot add up to one row for each
    // clerk. An entry at 14:20 falls in slot 2, because 14 / 3 rounds down to 4 and 2 is taken
    // off.
    const groups = groupBy(entries, ({ at, clerkId }) => `${slotOf(at)} ${clerkId}`);
    const rows = [...groups]
      .sort(([one], [other]) => one.localeCompare(other))
      .map(([key, some]) => {
        // Slots run from 0 to 5, a single digit, so the text order of the keys above is also the
        // order of the slots, and the blank separates the two parts.
        const [slot, clerkId] = key.split(' ');
        return {
          TIME_TYPE: slot,
          CLERK_ID: clerkId,
          CLERK_NAME: byId(db.users, clerkId!)?.name ?? '',
          ENTER_NUMBER: enteredIn(some),
        };
      });
    return { ...ask.page(rows), summary: { ENTER_SUM_NUMS: enteredIn(entries) } };
  },
);
