/*
 * Ranks the companies, stores or clerks of a contest by one measure. The participants are listed
 * first, then each one's settled bills are collected and handed to the chosen measure, and the
 * values that come back are sorted. A result keeps the number used for sorting apart from the
 * fields that are told, so bills can be ranked by time while a date is shown. No ranking is
 * stored; each call works it out again from the database.
 */
import type { Bill } from '../cashier/tables/selling';
import { credited, figures, round } from '../reports/figures';
import type { Database } from '../server/database';
import { dayText, now } from '../server/days';
import { byId } from '../server/lookup';
import { completion } from '../tasks/tables/targets';
import type { Contest } from './tables/contests';

interface Participant {
  id: string;
  /** The fields that name the participant. */
  row: Record<string, string>;
  /**
   * A clerk has just the store of her user record here, so her shares in bills of other stores
   * don't count.
   */
  storeIds: string[];
  /** "" when all sales of the stores count. */
  clerkId: string;
}

function participants(db: Database, { between, joinedIds }: Contest): Participant[] {
  const stores = db.stores.filter(({ kind }) => kind === 'store');
  if (between === '2')
    return db.companies.map(({ id, name }) => ({
      id,
      row: { dealer_id: id, dealer_name: name },
      storeIds: stores.flatMap((store) => (store.companyId === id ? store.id : [])),
      clerkId: '',
    }));
  if (between === '1')
    return stores.map(({ id, name }) => ({ id, row: { depot_id: id, depot_name: name }, storeIds: [id], clerkId: '' }));
  // Only clerks join by themselves, so joinedIds decides who takes part. Each id must still exist
  // among the users, as the record is read unchecked.
  return joinedIds.map((id) => {
    const { name, photo, storeId } = byId(db.users, id)!;
    const depot_name = byId(db.stores, storeId)?.name ?? '';
    const row = { clerk_id: id, clerk_name: name, clerk_img: photo, depot_id: storeId, depot_name };
    return { id, row, storeIds: [storeId], clerkId: id };
  });
}

/** What a measure works from: a participant's bills in the contest's time. */
interface Sales {
  db: Database;
  one: Participant;
  bills: Bill[];
  begin: string;
  end: string;
}

interface Result {
  /** The larger the value, the better the rank. Undefined when the participant has no figure. */
  value?: number;
  told: Record<string, unknown>;
}

const amountOf = (bills: Bill[], clerkId: string) => round(bills.reduce((sum, bill) => sum + credited(bill, clerkId), 0));

/** The bills of one participant in the time of a contest. */
function billsOf(db: Database, { storeIds, clerkId }: Participant, begin: string, end: string): Bill[] {
  // Times are compared as text, which works because they run from year down to second; both ends
  // are included. The filter returns a new array, so the measures may sort it in place without
  // reordering db.bills.
  return db.bills.filter(
    (bill) =>
      bill.state === 'settled' &&
      bill.soldAt >= begin &&
      bill.soldAt <= end &&
      storeIds.includes(bill.storeId) &&
      (!clerkId || bill.clerkShares.some((share) => share.clerkId === clerkId)),
  );
}

/**
 * A missing figure is told as an empty text and sorts last, unlike a real 0.
 */
const figure = (name: string, value: number | undefined): Result => ({ value, told: { [name]: value ?? '' } });

function billResult(code: string, name: string, value: string, bill: Bill | undefined, told: unknown, rank: number): Result {
  return bill ? { value: rank, told: { [code]: bill.code, [`${name}_bill_id`]: bill.code, [value]: told } } : { told: {} };
}

const timeOf = (bill: Bill | undefined) => (bill ? new Date(bill.soldAt.replace(' ', 'T')).getTime() : 0);

/**
 * Moves only the date and keeps the time of day as text: "2025-03-01 08:00:00" becomes "2024-03-01
 * 08:00:00". 29 February rolls over to 1 March.
 */
function yearBefore(time: string): string {
  const date = new Date(time.replace(' ', 'T'));
  return `${dayText(new Date(date.getFullYear() - 1, date.getMonth(), date.getDate()))} ${time.slice(11)}`;
}

/** How each measure works out its figure, by the measure's number in the calls. */
const measures: Record<string, (sales: Sales) => Result> = {
  0: ({ bills, one }) => figure('sale_sum', amountOf(bills, one.clerkId)),
  1: ({ bills }) => figure('ldl', bills.length ? figures(bills).itemsPerBill : undefined),
  2: ({ bills }) => figure('vip_sale_rate', bills.length ? figures(bills).memberShare : undefined),
  3({ db, one, begin, end }) {
    // Targets and sales are summed before dividing, so large stores weigh more: 50 of 100 and 300
    // of 300 give 350 * 100 / 400 = 87.5, not the average of 50 and 100.
    const parts = one.storeIds.map((id) => completion(db, id, one.clerkId, begin.slice(0, 10), end.slice(0, 10)));
    const [target, sold] = [parts.reduce((sum, part) => sum + part.target, 0), parts.reduce((sum, part) => sum + part.sold, 0)];
    return figure('finish_rate', target ? round((sold * 100) / target) : undefined);
  },
  4({ db, one, bills, begin, end }) {
    // As end is never later than now, a running contest is compared with the equally long part of
    // last year. 1200 after 1000 gives 20; without sales last year there is no figure, which
    // avoids dividing by 0.
    const before = amountOf(billsOf(db, one, yearBefore(begin), yearBefore(end)), one.clerkId);
    return figure('tb_rate', before ? round(((amountOf(bills, one.clerkId) - before) * 100) / before) : undefined);
  },
  5({ bills }) {
    const first = bills.sort((a, b) => a.soldAt.localeCompare(b.soldAt))[0];
    // The time is negated because larger values rank better and here the earliest bill wins.
    return billResult('zz_bill', 'first', 'first_date', first, first?.soldAt, -timeOf(first));
  },
  6({ bills }) {
    const last = bills.sort((a, b) => b.soldAt.localeCompare(a.soldAt))[0];
    return billResult('zw_bill', 'last', 'last_date', last, last?.soldAt, timeOf(last));
  },
  7({ bills }) {
    const highest = bills.sort((a, b) => credited(b) - credited(a))[0];
    const amount = highest ? round(credited(highest)) : 0;
    return billResult('zg_bill', 'high', 'high_sum', highest, amount, amount);
  },
  // Counts how often the users opened the app: by their daily sign-ins, and by the logins that the phone reports.
  8({ db, one, begin, end }) {
    const users = new Set(
      db.users.flatMap(({ id, storeId }) => ((one.clerkId ? id === one.clerkId : one.storeIds.includes(storeId)) ? id : [])),
    );
    // Sign-ins carry only a day, so the contest's bounds are cut to their dates; logins are
    // compared by the full time.
    const days = db.signIns.filter(
      ({ userId, day }) => users.has(userId) && day >= begin.slice(0, 10) && day <= end.slice(0, 10),
    );
    const logins = db.logins.filter(({ userId, at }) => users.has(userId) && at >= begin && at <= end);
    const count = days.length + logins.length;
    return { value: count, told: { zg_login: count, login_sum: count } };
  },
};

/** All participants by one measure, the best first, each with its rank. */
export function rank(db: Database, contest: Contest, measure: string) {
  const { begin } = contest;
  // Sorting the two texts picks the earlier one, so a running contest counts up to now.
  const end = [contest.end, now()].sort()[0]!;
  const read = measures[measure];
  if (!read) return [];
  // Two participants without a figure give -Infinity minus -Infinity, which is NaN and counts as
  // false, so the id decides, as it does for equal values. The rank is the position in the list,
  // so ties still get different ranks.
  return participants(db, contest)
    .map((one) => ({ one, ...read({ db, one, bills: billsOf(db, one, begin, end), begin, end }) }))
    .sort((a, b) => (b.value ?? -Infinity) - (a.value ?? -Infinity) || Number(a.one.id) - Number(b.one.id))
    .map(({ one, told }, at) => ({ id: one.id, result: { rid: at + 1, ...one.row, ...told } }));
}
