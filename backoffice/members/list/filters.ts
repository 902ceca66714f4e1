// The side filters of the member lists send the same conditions under different keys. When the call leaves a key empty, its test
// is true for every member.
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

  /** The call sends the limits as `name` + "_beg" and `name` + "_end". */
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

    /** Only month and day count, and the period may reach from December into January. */
    birthday(name: string): Test {
      const [from = '', to = ''] = endsOf(name).map((end) => end.slice(-5));
      return ({ birthday }) => {
        const [isAfter, isBefore] = [birthday.slice(5) >= from, !to || birthday.slice(5) <= to];
        return to && from > to ? isAfter || isBefore : isAfter && isBefore;
      };
    },

    /** Members who have bought something in the period or, without `hasBought`, those who haven't. */
    buying(name: string, hasBought: boolean): Test {
      if (!isAsked(name)) return anybody;
      const isIn = isDayIn(name);
      const buyers = purchases(db.bills.filter(({ soldAt }) => isIn(soldAt.slice(0, 10))));
      return ({ id }) => (buyers.get(id)?.count ?? 0) > 0 === hasBought;
    },

    /** The amount that a member has spent with the bills for which `counts` is true. */
    spending(name: string, counts: (bill: Bill) => boolean): Test {
      if (!isAsked(name)) return anybody;
      const spent = purchases(db.bills.filter(counts));
      return amount(name, ({ id }) => spent.get(id)?.amount ?? 0);
    },

    /** The call sends "1" for members who pass the test, "0" for those who don't. */
    whether: (name: string, test: Test): Test => (text(name) ? (member) => test(member) === (text(name) === '1') : anybody),

    oneOf(name: string, valueOf: (member: Listed) => string): Test {
      const wanted = list(name);
      return wanted.length ? (member) => wanted.includes(valueOf(member)) : anybody;
    },
  };
}
