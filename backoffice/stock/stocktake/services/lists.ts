/*
 * Lists a store's stock-takes in two halves, tells which operations a user may do, and shows the
 * transfers that `unposted` finds for a stock-take. Both lists run through `listed`, which filters
 * by store, sorts and pages. They differ only in the test they pass in, and `stateCodes` draws the
 * line between them at 3.
 */
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, service } from '../../../server/service';
import { difference, stocktakeOf, unposted } from '../counting';
import { stateCodes, stocktakeRow } from '../rows';
import type { Stocktake } from '../tables/stocktakes';
import { transferRow } from '../../transfers/rows';

const operations = ['B559', 'B584', 'B585', 'B610', 'B611', 'B624', 'B626', 'B6YH'];

/** All users who work in a store may count its goods. */
service(
  'miraBillsPowerService.power.QueryPowerByUserStoreService',
  { form: 'invokeV3Java', keys: 'v1{ user_id store_id=C1E10009 }' },
  ({ db, text }) => {
    // The user's own store decides, not the `store_id` sent along. Without a store, each operation
    // gets STATE 0.
    const store = byId(db.stores, byId(db.users, text('user_id'))?.storeId ?? '');
    return operations.map((code) => ({ SERVER_ID: code, STATE: store ? 1 : 0 }));
  },
);

const paged = 'pageIndex pageSize=10 start end depot_id';

function listed(ask: Ask, isWanted: (stocktake: Stocktake) => boolean) {
  // Newest date first, and the higher id first within a day. `filter` makes a new array, so the
  // sort leaves the table's order alone.
  const found = ask.db.stocktakes
    .filter((one) => one.storeId === ask.text('depot_id') && isWanted(one))
    .sort((one, other) => other.date.localeCompare(one.date) || other.id.localeCompare(one.id));
  return pageOf(ask, found, (one) => stocktakeRow(ask.db, one));
}

service('B551', { form: 'invokeOld', keys: paged }, (ask) => listed(ask, ({ state }) => stateCodes[state] < 3));

/**
 * An empty text or "-2" lets each value through; otherwise "1" matches only the value 1.
 */
const isChosen = (wanted: string, value: number) => ['', '-2', String(value)].includes(wanted);

// CYTYPE is compared with 1 if at least one SKU differs and with 0 if none does, which includes a
// stock-take without comparisons.
service(
  'B550',
  {
    form: 'invokeOld',
    keys: `${paged} BILL_STATE CYTYPE BEGDATE ENDDATE BILL_ID`,
    search: 'BILL_ID',
    period: ['BEGDATE', 'ENDDATE'],
  },
  (ask) =>
    listed(
      ask,
      ({ state, date, code, comparisons }) =>
        stateCodes[state] >= 3 &&
        isChosen(ask.text('BILL_STATE'), stateCodes[state]) &&
        isChosen(ask.text('CYTYPE'), Number(comparisons.some(difference))) &&
        ask.during(date) &&
        ask.matches(code),
    ),
);

service('B91B', { form: 'invokeOld', keys: 'depot_id p0670_id' }, (ask) => ({ CNT: unposted(ask.db, stocktakeOf(ask)).length }));

service('B91C', { form: 'invokeOld', keys: `${paged} P0670_ID SYSTEM_TYPE=-2 DEPARTMENT_TYPE=11` }, (ask) =>
  pageOf(ask, unposted(ask.db, stocktakeOf(ask)), (transfer) => ({
    ...transferRow(ask.db, transfer),
    BILL_TYPE_NAME: transfer.state === 'open' ? '调拨发货' : '收货',
  })),
);
