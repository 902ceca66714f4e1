/*
 * Compares sales with targets over days, weeks, months and years, for a store or one clerk. The
 * first service only adds up a store's targets by month. The others get their numbers from
 * reached, which takes target and sales from completion and adds the gap between them. The table
 * of periods links a service name to the periods it lists, and the loop at the end registers a
 * service for each entry.
 */
import { fiscalDays } from '../../../settings/fiscalCalendar';
import { summaryRow } from '../../../reports/periods/asked';
import { weeksOf } from '../../../reports/periods/weeks';
import { day, dayText } from '../../../server/days';
import { type Ask, service } from '../../../server/service';
import { completion } from '../../tables/targets';
import { daysFrom } from '../setting';

service(
  'keloBrelService.service.depotIndicator.QueryDepotIndicatorByYearMonthService',
  { form: 'invoke', keys: 'year_num depot_id is_fiscal' },
  (ask) => {
    const { db, text } = ask;
    const storeId = text('depot_id');
    const [year, isFiscal] = [text('year_num'), text('is_fiscal') === '1'];
    const bookMonths = new Map(fiscalDays().map((one) => [one.YEAR_DATE, one]));
    const sums = new Map<number, number>();
    for (const row of db.targets) {
      // Stays undefined for calendar years, so that the month below falls back to the one in the
      // date. In a fiscal year, a day that the calendar doesn't have matches no year and is
      // skipped.
      const booked = isFiscal ? bookMonths.get(row.day) : undefined;
      // Rows of clerks are skipped, since the store has rows of its own and the plan would
      // otherwise count twice.
      if (row.storeId !== storeId || row.clerkId || (isFiscal ? String(booked?.YEAR_NUM) : row.day.slice(0, 4)) !== year)
        continue;
      const month = booked?.MONTH_NUM ?? Number(row.day.slice(5, 7));
      sums.set(month, (sums.get(month) ?? 0) + row.amount);
    }
    // The result has all twelve months, with "0" for a month without targets, and gives the sums
    // as text.
    return Array.from({ length: 12 }, (_, at) => ({ MONTH: at + 1, PLAN_SUMS: String(sums.get(at + 1) ?? 0) }));
  },
);

/** The target and the sales of these days, for a clerk or, with `role_id` "1", for the whole store. */
function reached({ db, user, text, store }: Ask, begin: string, end: string) {
  // The empty id selects the store's own targets in completion. Otherwise it is the clerk named in
  // the call or, if none is named, the user.
  const clerkId = text('role_id') === '1' ? '' : text('clerk_id', 'user_id') || user.id;
  const { target, sold, percent } = completion(db, store?.id ?? '', clerkId, begin, end);
  // Negative while sales are below the target: 950 sold of 1000 gives -50. The rounding to cents
  // removes the small remainders of the subtraction.
  return { target, sold, percent, gap: Math.round((sold - target) * 100) / 100 };
}

const pageOf = 'pageindex pagesize user_id';

service(
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_ClerkTagList',
  { form: 'invoke', keys: `${pageOf} department_id clerk_id data_type=0` },
  (ask) => {
    // The days are paged before any sums are made, because completion goes through all targets and
    // bills for each day it is asked about.
    const { data, total } = ask.page(daysFrom(day(-89), day()).reverse(), 0);
    const rows = data.map((date) => {
      const { target, sold, percent, gap } = reached(ask, date, date);
      return { TAG_DATE: date, IS_COMPLETE: percent, TAG_SUM: target, SALE_SUM: sold, DIF_SUM: gap };
    });
    return { data: rows, total };
  },
);

/**
 * Both days belong to the period, since completion compares with >= and <=.
 */
type Period = [name: string, begin: string, end: string];

/**
 * A function, so that each call sees the current date even if the server has been running for
 * days.
 */
const today = () => new Date();
const times = <T>(length: number, make: (at: number) => T): T[] => Array.from({ length }, (_, at) => make(at));

const wholeYear = (year: number): Period => [String(year), `${year}-01-01`, `${year}-12-31`];

const ofYears = 'keloBrelService.quota.QueryClerkQuotaYearService';

/** The periods that each service lists: those that have begun, the latest first. */
const periods: Record<string, () => Period[]> = {
  'com.kelo.app.service.quota.QueryClerkQuotaService': () => times(60, (at) => [day(-at), day(-at), day(-at)]),

  'com.kelo.app.service.quota.QueryClerkQuotaWeekService2': () =>
    weeksOf(today().getFullYear())
      .filter(({ begin }) => begin <= day())
      .map(({ name, begin, end }): Period => [name, begin, end])
      .reverse(),

  'com.kelo.app.service.quota.QueryClerkQuotaMonthService3': () =>
    times(today().getMonth() + 13, (at) => {
      // The list reaches back to January of last year: in March getMonth() is 2, which makes 15
      // months. Date accepts the negative month numbers this leads to and moves into the year
      // before.
      const first = new Date(today().getFullYear(), today().getMonth() - at, 1);
      // Day 0 of the next month is the last day of this one, whatever its length.
      const last = new Date(first.getFullYear(), first.getMonth() + 1, 0);
      return [dayText(first).slice(0, 7), dayText(first), dayText(last)];
    }),

  [ofYears]: () => times(2, (at) => wholeYear(today().getFullYear() - at)),
};

function periodRow(ask: Ask, [date, begin, end]: Period) {
  return { date, ...summaryRow(reached(ask, begin, end)) };
}

const asList = `${pageOf} depot_id date role_id`;
const asOneYear = 'user_id depot_id year role_id';

for (const [name, list] of Object.entries(periods)) {
  service(name, { form: 'invoke', keys: name === ofYears ? [asList, asOneYear] : asList }, (ask) => {
    // A call with `year` gets a plain list with one row, not a page with a total.
    if (ask.text('year')) return [periodRow(ask, wholeYear(ask.number('year')))];
    // The periods are made anew for each call, so the latest one follows the date.
    const { data, total } = ask.page(list());
    return { data: data.map((period) => periodRow(ask, period)), total };
  });
}
