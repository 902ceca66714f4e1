import { Brel, Dates, datesOf, isStoreUser, type ServerRecord, Vek, VekApi } from 'core';
import type { FilterGroup, FilterValue } from './group';

// Values that several filter panels use.

export const yesNo = { 是: '1', 否: '0' };
export const amounts = { '0-500': '0,500', '500-1000': '500,1000', '1000-3000': '1000,3000', '3000-5000': '3000,5000' };

const dayText = (date: Date) => Dates.format(date, 'yyyy-MM-dd');
const ends = ({ start, end }: { start?: string; end?: string }) => `${start},${end}`;

/** The days from so many before today up to today, as a value of a range. */
export const lastDays = (count: number, today = new Date()): string => [Dates.addDays(today, -count), today].map(dayText).join();

/** A period of `count` days that begins today, as a value of a range. */
export const nextDays = (count: number, today = new Date()): string =>
  [today, Dates.addDays(today, count - 1)].map(dayText).join();

/** Today ("1"), this week ("2"), this month ("3") or this year ("5"), as a value of a range. */
export const period = (type: string, today = new Date()): string => ends(datesOf(type, true, today));

/** The week from Sunday on and the year from January on, even where the shop's accounts have other weeks and years. */
export const calendarWeek = (today = new Date()): string => ends(Dates.getCurWeekRange(today));
export const calendarYear = (today = new Date()): string => ends(Dates.getCurYearRange(today));

/** Leaves out the years: for birthdays they don't count. */
export const anyYear = (days: string): string => days.replace(/\d{4}-/g, '');

/** All periods in the panels that depend on today's date. */
const moving: ((today: Date) => string)[] = [
  ...['1', '2', '3', '5'].map((type) => (today: Date) => period(type, today)),
  calendarWeek,
  calendarYear,
  ...[13, 14, 29, 30, 59, 89, 90, 180, 364, 365].map((count) => (today: Date) => lastDays(count, today)),
  (today) => nextDays(30, today),
];

/**
 * Moves an answer that was given on the day `before` to today: if the user asked for that day's birthdays, the answer
 * now asks for today's. Days that the user entered move too if they equal one of the panels' periods.
 */
export function movedOn<Answer extends ServerRecord>(answer: Answer, before: Date): Answer {
  const moved: ServerRecord = { ...answer };
  for (const first of Object.keys(answer).filter((name) => name.endsWith('_beg'))) {
    const last = first.replace(/_beg$/, '_end');
    const days = `${answer[first]},${answer[last]}`;
    const read = /^\d{4}/.test(days) ? String : anyYear;
    const found = moving.find((at) => read(at(before)) === days);
    if (found) [moved[first], moved[last]] = read(found(new Date())).split(',');
  }
  return moved as Answer;
}

export const ownPeriod: FilterValue = { value: '-1', valueType: 'date' };

/** The membership levels in the stores that a page is about. For staff of a store these are the levels in their own store. */
export async function cardTypes(code: string, depot_filters?: ServerRecord): Promise<FilterGroup> {
  let isKnown = false;
  const { DEPARTID } = VekApi.getLoginUser();
  const scope = Brel.getDepotV2Query(depot_filters);
  if (isStoreUser()) scope.depot_ids ||= DEPARTID;
  const types = await Brel.getCardTypeList(scope, (_, result) => (isKnown = result.success));
  const items = types.map((type) => ({
    name: Vek.getVal(type, 'card_type_name', '1'),
    value: Vek.getVal(type, 'card_type_id', '1'),
  }));
  return { code, name: '会员等级', multi: '1', items: isKnown ? items.filter(({ name, value }) => name && value) : undefined };
}
