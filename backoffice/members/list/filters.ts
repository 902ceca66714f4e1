// The side filters of the member lists ask for the same things under different keys. Each of these tests lets everybody
// pass while the call leaves its key empty.
import type { Bill } from '../../cashier/tables/selling';
import { purchases } from '../../reports/figures';
import type { Ask } from '../../server/service';
import type { Listed, Test } from './listing';

const anybody: Test = () => true;

export const not =
  (test: Test): Test =>
  (member) =>
    !test(member);

export const allOf =
  (...tests: Test[]): Test =>
  (member) =>
    tests.every((test) => test(member));

export function filtersOf({ db, text, list }: Ask) {
  const endsOf = (name: string) => [text(`${name}_beg`), text(`${name}_end`)] as const;
  const isAsked = (name: string) => endsOf(name).some(Boolean);

  /** The ends are `name` + "_beg" and `name` + "_end". */
  function amount(name: string, valueOf: (member: Listed) => number): Test {
    const [from, to] = endsOf(name);
    return (member) => (!from || valueOf(member) >= Number(from)) && (!to || valueOf(member) <= Number(to));
  }

  function isDayIn(name: string): (day: string) => boolean {
    const [from, to] = endsOf(name).map((end) => end.slice(0, 10));
    return (day) => day >= from! && (!to || day <= to);
  }

  return {
    amount,

    day(name: string, dayOf: (member: Listed) => string): Test {
      const isIn = isDayIn(name);
      return (member) => isIn(dayOf(member));
    },

    /** The year doesn't count, and the days may reach from December into January. */
    birthday(name: string): Test {
      const [from = '', to = ''] = endsOf(name).map((end) => end.slice(-5));
      return ({ birthday }) => {
        const [isAfter, isBefore] = [birthday.slice(5) >= from, !to || birthday.slice(5) <= to];
        return to && from > to ? isAfter || isBefore : isAfter && isBefore;
      };
    },

    /** Those who have bought something in the period, or those who haven't. */
    buying(name: string, hasBought: boolean): Test {
      if (!isAsked(name)) return anybody;
      const isIn = isDayIn(name);
      const buyers = purchases(db.bills.filter(({ soldAt }) => isIn(soldAt.slice(0, 10))));
      return ({ id }) => (buyers.get(id)?.count ?? 0) > 0 === hasBought;
    },

    /** What was spent with some of the bills. */
    spending(name: string, counts: (bill: Bill) => boolean): Test {
      if (!isAsked(name)) return anybody;
      const spent = purchases(db.bills.filter(counts));
      return amount(name, ({ id }) => spent.get(id)?.amount ?? 0);
    },

    /** "1" or "0". */
    whether: (name: string, test: Test): Test => (text(name) ? (member) => test(member) === (text(name) === '1') : anybody),

    oneOf(name: string, valueOf: (member: Listed) => string): Test {
      const wanted = list(name);
      return wanted.length ? (member) => wanted.includes(valueOf(member)) : anybody;
    },
  };
}
