/*
 * Compares the customers who entered stores with those who bought, as a series of days and as a
 * table of clerks or stores. Both services take their data from `visitsAsked`, which checks the
 * stores and cuts entries and settled bills to the same stores, days and hours. They then group
 * the two lists by the same key and leave the counting to the shared functions.
 */
import { maySee } from '../../../stores/staff';
import type { Bill } from '../../../cashier/tables/selling';
import { visibleStores } from '../../../server/ask';
import { type Ask, Refusal, service } from '../../../server/service';
import type { Entry } from '../../../stores/tables/entries';
import { groupBy } from '../../../server/lookup';
import { daysFrom } from '../../../tasks/targets/setting';
import { buyersIn, conversionOf, enteredIn, isInSlot } from '../counting';

const visits = 'mira-service-mobile/api/mobile/entershop';
const ofPeriod = { form: 'microservice', period: ['startDate', 'endDate'] as [string, string] } as const;

/** The stores that the call names. Head office sends "0", which means all stores that the user may see. */
function storesAsked(ask: Ask) {
  const { db, user } = ask;
  // "0" is dropped before the check, so a list with only "0", or an empty one, leads to all
  // visible stores. If "0" comes along with real ids, only those ids count.
  const ids = ask.list('shopIds').filter((id) => id !== '0');
  // One store that the user may not see refuses the whole call, so a total never silently lacks a
  // store.
  if (ids.some((id) => !maySee(ask, id))) throw new Refusal('没有该店铺的权限');
  return ids.length ? db.stores.filter(({ id }) => ids.includes(id)) : visibleStores(db, user);
}

/** The customers who entered the asked stores, and the bills of those who bought, in the asked days and hours. */
function visitsAsked(ask: Ask) {
  const stores = storesAsked(ask);
  const ids = new Set(stores.map(({ id }) => id));
  // Entries and bills must pass the same test. Otherwise the conversion would set buyers of some
  // hours against visitors of others.
  const isMeant = (storeId: string, time: string) => ids.has(storeId) && ask.during(time) && isInSlot(ask, time);
  return {
    stores,
    entries: ask.db.entries.filter(({ storeId, at }) => isMeant(storeId, at)),
    bills: ask.db.bills.filter(({ storeId, state, soldAt }) => state === 'settled' && isMeant(storeId, soldAt)),
  };
}

service(`${visits}/data/conversion`, { ...ofPeriod, keys: 'startDate endDate timeType shopIds' }, (ask) => {
  const { entries, bills } = visitsAsked(ask);
  const dateList = daysFrom(ask.period.begin, ask.period.end);
  const [entriesOf, billsOf] = [
    groupBy(entries, ({ at }) => at.slice(0, 10)),
    groupBy(bills, ({ soldAt }) => soldAt.slice(0, 10)),
  ];
  // Days without entries or bills give zeros instead of being left out. `dataDetailList` therefore
  // holds exactly two items for each date, in the order of `dateList`.
  const points = dateList.map((date) => [enteredIn(entriesOf.get(date) ?? []), buyersIn(billsOf.get(date) ?? [])] as const);
  const enterNum = enteredIn(entries);
  return {
    summary: { enterNum, conversion: conversionOf(buyersIn(bills), enterNum) },
    dateList,
    dataDetailList: points.flatMap(([entered, bought]) => [
      { typeName: '进店人数', num: entered },
      { typeName: '消费人数', num: bought },
    ]),
  };
});

/**
 * With 20 entered and 5 buyers, CONVERSION is 25. If nobody was counted at the door it is 0, even
 * if there are buyers.
 */
function countsRow(entries: Entry[], bills: Bill[]) {
  const [entered, buyers] = [enteredIn(entries), buyersIn(bills)];
  return { ENTER_NUM: entered, VIP_NUM: buyers, CONVERSION: conversionOf(buyers, entered) };
}

/** The figures of each clerk in one store, or of each of several stores. A bill of two clerks counts for the first one. */
service(
  `${visits}/page/conversion`,
  { ...ofPeriod, keys: 'orderColumn orderType pageIndex pageSize shopIds startDate endDate timeType' },
  (ask) => {
    const { stores, entries, bills } = visitsAsked(ask);
    // This depends on the stores found, not on the ids sent: a user who sees a single store gets
    // the table of clerks for "0" too.
    const isOne = stores.length === 1;
    const entriesOf = groupBy(entries, ({ clerkId, storeId }) => (isOne ? clerkId : storeId));
    const billsOf = groupBy(bills, ({ clerkShares, storeId }) => (isOne ? (clerkShares[0]?.clerkId ?? '') : storeId));
    // The users aren't limited to the store here. The filter below keeps those with entries or
    // bills, so someone who now belongs to another store still appears.
    const names = isOne
      ? ask.db.users.map(({ id, name }) => ({ id, label: { CLERK_NAME: name } }))
      : stores.map(({ id, name }) => ({ id, label: { DEPARTMENT_NAME: name } }));
    const rows = names
      .filter(({ id }) => entriesOf.has(id) || billsOf.has(id))
      .map(({ id, label }) => ({ ...label, ...countsRow(entriesOf.get(id) ?? [], billsOf.get(id) ?? []) }));
    // Each sortable column is paired with a function that reads it from a row. The label columns
    // are not among them.
    const columns = ['CONVERSION', 'ENTER_NUM', 'VIP_NUM'] as const;
    return ask.page(
      ask.sorted(rows, Object.fromEntries(columns.map((name) => [name, (row: (typeof rows)[number]) => row[name]]))),
    );
  },
);
