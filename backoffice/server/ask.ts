/*
 * Flattens the parameters of a call and gives services one object to read them from. `unwrap`
 * comes first and puts the keys on one level; `createAsk` then indexes them by their plain names,
 * so that `depot_id` also finds `depotId`. Its readers share that index, and the period and the
 * search text are kept after their first use. Rows must be filtered and sorted before `page`,
 * which counts and cuts just what it is given.
 */
import { readJson, readList } from './keys';
import { workplacesOf } from '../home/workplaces';
import type { Database } from './database';
import { day, dayText } from './days';
import type { User } from '../clerks/tables/people';
import type { Ask, Service, Upload } from './service';

/**
 * The order is the precedence: the first name whose value isn't empty gives the search text.
 */
const searchNames = [
  'search',
  'search_str',
  'search_content',
  'search_key',
  'serch_key',
  'str_search',
  'search_query',
  'query_search',
  'query_str',
  'vip_query_search',
  'keyword',
  'keyf_word',
  'param_name',
  'check_name',
  'sty_name',
  'id_or_name',
];

const periodNames = [
  ['beg_date', 'end_date'],
  ['start_date', 'end_date'],
  ['start_time', 'end_time'],
  ['date_beg', 'date_end'],
  ['date1', 'date2'],
];

/** A name without capitals and underscores, to find parameters that are spelt differently. */
const plain = (name: string) => name.replaceAll('_', '').toLowerCase();

/** The chosen values of a filter. "", "-1" and "-2" stand for "all". */
const chosen = (values: string[]) => values.filter((value) => !['', '-1', '-2'].includes(value));

/** Removes what the call forms wrap around the parameters: `dataJson`, `v1` and lists of `key` and `value`. */
export function unwrap(sent: Record<string, any>): Record<string, any> {
  const { dataJson, v1, filterFields, inFields, ...params } = sent;
  // The keys in `dataJson` win over those beside it. They are unwrapped again because they may
  // hold `v1` or lists of their own.
  if (dataJson !== undefined) return unwrap({ ...params, ...readJson(dataJson) });
  for (const list of [filterFields, inFields]) {
    for (const { key, value } of readJson(list) ?? []) params[key] = value;
  }
  // A list has no names to merge, so it stays under `v1`. A record is unwrapped in turn, and its
  // keys replace equal ones outside.
  const inner = readJson(v1);
  if (Array.isArray(inner)) return { ...params, v1: inner };
  return inner && typeof inner === 'object' ? { ...params, ...unwrap(inner) } : params;
}

/** The first and the last day of a chosen period: 1 today, 2 this week, 3 this month, 5 this year, 6 yesterday. */
function chosenPeriod(kind: string): { begin: string; end: string } {
  const today = new Date();
  // Weeks begin on Monday: `getDay()` is 0 on Sunday, which goes back (0 + 6) % 7 = 6 days, and 3
  // on Wednesday, which goes back 2.
  const begin = {
    '1': day(),
    '2': day(-((today.getDay() + 6) % 7)),
    '3': dayText(new Date(today.getFullYear(), today.getMonth(), 1)),
    '5': dayText(new Date(today.getFullYear(), 0, 1)),
    '6': day(-1),
  }[kind];
  return begin ? { begin, end: kind === '6' ? begin : day() } : { begin: '', end: '' };
}

export function createAsk(
  call: { params: Record<string, any>; path?: string[]; user: User; db: Database; files: Upload[]; origin: string },
  service?: Service,
): Ask {
  const { params, user, db } = call;
  const byName = new Map<string, unknown>();
  for (const [name, value] of Object.entries(params)) if (!byName.has(plain(name))) byName.set(plain(name), value);

  function given(names: string[]): unknown {
    for (const name of names) {
      const value = byName.get(plain(name));
      if (value !== undefined && value !== null && value !== '') return value;
    }
  }
  const text = (...names: string[]) => {
    const value = given(names);
    return value === undefined ? '' : typeof value === 'object' ? JSON.stringify(value) : String(value);
  };
  const number = (...names: string[]) => Number(text(...names)) || 0;
  const list = (...names: string[]) => readList(given(names));

  function findPeriod(): { begin: string; end: string } {
    const pairs = service?.period ? [service.period] : periodNames;
    // Two pairs share the key `end_date`. The key of the first day shows which pair the call sends.
    for (const [from, to] of [...pairs.filter(([first]) => text(first!)), ...pairs]) {
      // Values that don't begin with four digits count as missing, and times are cut to the day:
      // "2024-05-01 08:30:00" gives "2024-05-01".
      const [begin, end] = [text(from!), text(to!)].map((value) => (/^\d{4}/.test(value) ? value.slice(0, 10) : ''));
      if (begin || end) return { begin: begin!, end: end! };
    }
    const [begin, end] = text('date').split(',');
    return begin && end ? { begin: begin.slice(0, 10), end: end.slice(0, 10) } : chosenPeriod(text('date_type'));
  }

  // Services read the period and the search text for every row of a table, so both are worked out only once.
  let period: { begin: string; end: string } | undefined;
  let search: string | undefined;

  const ask: Ask = {
    path: [],
    ...call,
    text,
    number,
    list,
    json: (...names) => readJson(given(names)),

    get store() {
      const id = text('depot_id', 'department_id', 'depart_id', 'dep_id', 'dept_id') || user?.storeId;
      return db.stores.find((store) => store.id === id);
    },

    stores() {
      const ids = chosen([...list('depot_ids', 'depot_id_array', 'shop_ids'), ...list('depot_id', 'department_id')]);
      const companies = chosen(list('dealer_ids', 'dealer_id'));
      const cities = chosen(list('city_code', 'city_code_array', 'department_city_code'));
      const manageType = chosen([text('manage_type_id', 'manage_type')])[0];
      const part = text('depot_check_name').toLowerCase();
      // Stores in which the user helps out only count when the call names them.
      const helped = ids.length ? workplacesOf(db, user) : [];
      // A filter without values lets every store pass. The set drops a store that is in both
      // lists.
      return [...new Set([...visibleStores(db, user), ...helped])].filter(
        (store) =>
          (!ids.length || ids.includes(store.id)) &&
          (!companies.length || companies.includes(store.companyId)) &&
          (!cities.length || cities.includes(store.cityCode)) &&
          (!manageType || manageType === store.manageTypeId) &&
          `${store.code}\n${store.name}`.toLowerCase().includes(part),
      );
    },

    matches(...texts) {
      // `??=` keeps an empty text too, so a call without a search goes through the names only
      // once.
      const part = (search ??= text(...(service?.search ? [service.search] : searchNames))
        .trim()
        .toLowerCase());
      return !part || texts.some((found) => found?.toLowerCase().includes(part));
    },

    get period() {
      return (period ??= findPeriod());
    },

    during(time) {
      const { begin, end } = ask.period;
      const date = time.slice(0, 10);
      // Without the check for an empty date, a row without a time would pass when only the end is
      // set, since "" sorts before any day.
      return (!begin || date >= begin) && (!end || (date !== '' && date <= end));
    },

    sorted(rows, columns) {
      const column = columns[text('order_column', 'order_by', 'order_col', 'order_index')] ?? Object.values(columns)[0]!;
      const direction = ['0', 'asc'].includes(text('order_type', 'order', 'is_desc').toLowerCase()) ? 1 : -1;
      // `map` makes a new array, so sorting leaves the given rows in their order. Sort values are
      // worked out once per row, not at each comparison.
      return rows
        .map((row) => ({ row, value: column(row) }))
        .sort((a, b) => (a.value < b.value ? -direction : a.value > b.value ? direction : 0))
        .map(({ row }) => row);
    },

    page(rows, first = 1) {
      const size = number('page_size') || number('end') - number('start');
      // With `page_size` 10, `page_index` 3 and `first` 1 the rows begin at (3 - 1) * 10 = 20. A
      // missing index would give -1 pages, which `Math.max` raises to 0.
      const start = number('page_size') ? Math.max(0, number('page_index', 'page_number') - first) * size : number('start');
      // A size of 0 or less means no paging, and `total` counts the rows before the cut.
      return { data: size > 0 ? rows.slice(start, start + size) : rows, total: rows.length };
    },
  };
  return ask;
}

/** The stores, without warehouses, whose records a user may see. */
export function visibleStores(db: Database, user: User) {
  // Type 2 sees its own store, type 1 the stores of its companies, and other types see all stores.
  return db.stores.filter(
    (store) =>
      store.kind === 'store' &&
      (user.type === '2' ? store.id === user.storeId : user.type !== '1' || user.companyIds.includes(store.companyId)),
  );
}
