import { fiscalDays } from '../../../settings/fiscalCalendar';
import { day, dayText } from '../../../server/days';
import { type Ask, service } from '../../../server/service';
import { completion } from '../../tables/targets';
import { daysFrom, storeAsked } from '../setting';

const two = (number: number) => String(number).padStart(2, '0');

service(
  'keloBrelService.service.depotIndicator.QueryDepotIndicatorByYearMonthService',
  { form: 'invoke', keys: 'year_num depot_id is_fiscal' },
  (ask) => {
    const { db, text } = ask;
    const storeId = storeAsked(ask);
    const [year, isFiscal] = [text('year_num'), text('is_fiscal') === '1'];
    const bookMonths = new Map(fiscalDays().map((one) => [one.YEAR_DATE, one]));
    const sums = new Map<number, number>();
    for (const row of db.targets) {
      const booked = isFiscal ? bookMonths.get(row.day) : undefined;
      if (row.storeId !== storeId || row.clerkId || (isFiscal ? String(booked?.YEAR_NUM) : row.day.slice(0, 4)) !== year)
        continue;
      const month = booked?.MONTH_NUM ?? Number(row.day.slice(5, 7));
      sums.set(month, (sums.get(month) ?? 0) + row.amount);
    }
    return Array.from({ length: 12 }, (_, at) => ({ MONTH: at + 1, PLAN_SUMS: String(sums.get(at + 1) ?? 0) }));
  },
);

/** Target and sales of these days, of the whole store where the call asks for that. */
function reached({ db, user, text, store }: Ask, begin: string, end: string) {
  const clerkId = text('role_id') === '1' ? '' : text('clerk_id', 'user_id') || user.id;
  const { target, sold, percent } = completion(db, store?.id ?? '', clerkId, begin, end);
  return { target, sold, percent, gap: Math.round((sold - target) * 100) / 100 };
}

const pageOf = 'pageindex pagesize user_id';

service(
  'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_ClerkTagList',
  { form: 'invoke', keys: `${pageOf} department_id clerk_id data_type=0` },
  (ask) => {
    const { data, total } = ask.page(daysFrom(day(-89), day()).reverse(), 0);
    const rows = data.map((date) => {
      const { target, sold, percent, gap } = reached(ask, date, date);
      return { TAG_DATE: date, IS_COMPLETE: percent, TAG_SUM: target, SALE_SUM: sold, DIF_SUM: gap };
    });
    return { data: rows, total };
  },
);

type Period = [name: string, begin: string, end: string];

const today = () => new Date();
const times = <T>(length: number, make: (at: number) => T): T[] => Array.from({ length }, (_, at) => make(at));

/** What has begun, the latest first, by the service that lists it. */
const periods: Record<string, () => Period[]> = {
  'com.kelo.app.service.quota.QueryClerkQuotaService': () => times(60, (at) => [day(-at), day(-at), day(-at)]),

  'com.kelo.app.service.quota.QueryClerkQuotaWeekService2': () => {
    const year = today().getFullYear();
    const toMonday = (new Date(year, 0, 1).getDay() + 6) % 7;
    const weeks = times(54, (at): Period => {
      const [begin, end] = [1, 7].map((nth) => dayText(new Date(year, 0, at * 7 - toMonday + nth)));
      return [`${two(at + 1)}(${begin!.slice(5)}~${end!.slice(5)})`, begin!, end!];
    });
    return weeks.filter(([, begin]) => begin <= day()).reverse();
  },

  'com.kelo.app.service.quota.QueryClerkQuotaMonthService3': () =>
    times(today().getMonth() + 13, (at) => {
      const first = new Date(today().getFullYear(), today().getMonth() - at, 1);
      const last = new Date(first.getFullYear(), first.getMonth() + 1, 0);
      return [dayText(first).slice(0, 7), dayText(first), dayText(last)];
    }),

  'keloBrelService.quota.QueryClerkQuotaYearService': () =>
    times(2, (at) => {
      const year = today().getFullYear() - at;
      return [String(year), `${year}-01-01`, `${year}-12-31`];
    }),
};

for (const [name, list] of Object.entries(periods)) {
  service(name, { form: 'invoke', keys: `${pageOf} depot_id date role_id` }, (ask) => {
    const { data, total } = ask.page(list());
    const rows = data.map(([date, begin, end]) => {
      const { target, sold, percent, gap } = reached(ask, begin, end);
      return { date, plan_sums: target, bill_ssum: sold, differ: gap, percents: percent };
    });
    return { data: rows, total };
  });
}
