// A store's sales figures for its daily report: amounts and pieces as numbers, rates as texts.
import type { Bill } from '../../cashier/tables/selling';
import { figures, round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { dayText } from '../../server/days';
import { completion } from '../../tasks/tables/targets';

const salesOf = (db: Database, storeId: string, begin: string, end = begin): Bill[] =>
  db.bills.filter((bill) => bill.storeId === storeId && bill.soldAt.slice(0, 10) >= begin && bill.soldAt.slice(0, 10) <= end);

const amountOf = (...period: Parameters<typeof salesOf>): number => figures(salesOf(...period)).amount;

const rate = (part: number, of: number): string => (of ? `${round((part * 100) / of)}%` : '-');

/** The last day of the date's month. */
const monthEnd = (date: string): string => dayText(new Date(Number(date.slice(0, 4)), Number(date.slice(5, 7)), 0));
const yearBefore = (date: string): string => `${Number(date.slice(0, 4)) - 1}${date.slice(4)}`;

export function dayFigures(db: Database, storeId: string, date: string) {
  const sold = figures(salesOf(db, storeId, date));
  const { target } = completion(db, storeId, '', date, date);
  return {
    all_money: sold.amount,
    vip_money: sold.memberAmount,
    counts: sold.items,
    bill_num: sold.bills,
    day_target: target,
    finished: rate(sold.amount, target),
    related: sold.itemsPerBill,
    vip_zb: `${sold.memberShare}%`,
  };
}

/** The sales from 1 January to this day, and those of the same days a year earlier. */
function yearToDate(db: Database, storeId: string, date: string) {
  const thisYear = amountOf(db, storeId, `${date.slice(0, 4)}-01-01`, date);
  const lastYear = amountOf(db, storeId, `${yearBefore(date).slice(0, 4)}-01-01`, yearBefore(date));
  return { thisYear, lastYear, sum_compare: rate(thisYear - lastYear, lastYear) };
}

/** The sales of the month up to this day. The target is that of the whole month. */
export function monthFigures(db: Database, storeId: string, date: string) {
  const [begin, end] = [`${date.slice(0, 7)}-01`, monthEnd(date)];
  const sold = figures(salesOf(db, storeId, begin, date));
  const { target } = completion(db, storeId, '', begin, end);
  return {
    m_all_money: sold.amount,
    m_vip_money: sold.memberAmount,
    m_counts: sold.items,
    bill_num: sold.bills,
    month_target: target,
    m_finished: rate(sold.amount, target),
    m_related: sold.itemsPerBill,
    month_setbacks: rate(Number(date.slice(8)), Number(end.slice(8))),
    m_last_money: amountOf(db, storeId, yearBefore(begin), monthEnd(yearBefore(begin))),
    sum_compare: yearToDate(db, storeId, date).sum_compare,
  };
}

/** The sales of the year up to this day, and those of the whole last year. */
export function yearFigures(db: Database, storeId: string, date: string) {
  const { thisYear, lastYear, sum_compare } = yearToDate(db, storeId, date);
  const year = yearBefore(date).slice(0, 4);
  const whole = amountOf(db, storeId, `${year}-01-01`, `${year}-12-31`);
  return {
    last_year: whole,
    avg12_mun: round(whole / 12),
    this_year_fsums: thisYear,
    m_last_allmoney: lastYear,
    sum_compare,
  };
}

/**
 * The store's clerks, ranked by their sales on this day and then in its month. A clerk who neither worked nor sold anything has
 * "休" as her figure.
 */
export function clerkRanking(db: Database, storeId: string, date: string) {
  const works = (userId: string, period: string) =>
    db.schedules.some((line) => line.userId === userId && line.storeId === storeId && line.date.startsWith(period));

  function reached(userId: string, period: string, begin: string, end: string) {
    const { sold } = completion(db, storeId, userId, begin, date);
    const { target } = completion(db, storeId, userId, begin, end);
    const isOff = !sold && !works(userId, period);
    return { sold, shown: isOff ? '休' : sold, rate: isOff ? '-' : rate(sold, target) };
  }

  return db.users
    .filter((user) => user.storeId === storeId && user.enabled && !user.hasLeft)
    .map((user) => ({
      user,
      day: reached(user.id, date, date, date),
      month: reached(user.id, date.slice(0, 7), `${date.slice(0, 7)}-01`, monthEnd(date)),
    }))
    .sort((one, other) => other.day.sold - one.day.sold || other.month.sold - one.month.sold)
    .map(({ user, day, month }) => ({
      user_id: user.id,
      user_name: user.name,
      day_bill_fsums: day.shown,
      day_percents: day.rate,
      mon_bill_fsums: month.shown,
      mon_percents: month.rate,
    }));
}
