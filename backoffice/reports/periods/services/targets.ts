/*
 * Answers the app's calls for targets, rankings, sold goods and daily sales of a day, week, month
 * or year. Each call for sales passes a period type to `scopeAsked`, which refuses a foreign
 * `user_id` and lets `role_id` choose between the caller's sales and the store's. The resulting
 * scope then selects the bills and targets.
 */
import { service } from '../../../server/service';
import { completion } from '../../../tasks/tables/targets';
import { monthAround, ranking, scopeAsked, soldOrders, summaryRow } from '../asked';
import { type DaySales, salesByDay } from '../sales';
import { weeksOf } from '../weeks';

const own = 'user_id depot_id role_id';

/** Sales and target of the period; for a day or a week also those of the month around it. */
for (const [name, dateType, keys] of [
  ['QueryQuotaInfo_DayService', '1', 'date'],
  ['QueryQuotaInfo_WeekService', '2', 'week year'],
  ['QueryQuotaInfo_MonthService', '3', 'year month'],
] as const) {
  service(`com.kelo.app.service.quota2.${name}`, { form: 'invoke', keys: `${own} ${keys}` }, (ask) => {
    const scope = scopeAsked(ask, dateType);
    // The order matters: the asked period comes first, the month second. A week from 2025-01-27 to
    // 2025-02-02 has its middle in January, so January is added.
    const periods = dateType === '3' ? [scope] : [scope, monthAround(scope)];
    return periods.map(({ begin, end }) => summaryRow(completion(ask.db, scope.storeId, scope.clerkId, begin, end)));
  });
}

for (const [name, dateType, keys] of [
  ['QueryDepotSaleDayTopService', '1', 'date'],
  ['QueryDepotSaleWeekTopService', '2', 'week year'],
  ['QueryDepotSaleMonthTopService', '3', 'year month'],
  ['QueryDepotSaleYearTopService', '5', 'year'],
] as const) {
  service(`com.kelo.app.service.topsale.${name}`, { form: 'invoke', keys: `${own} ${keys}` }, (ask) =>
    ranking(ask, scopeAsked(ask, dateType), ask.db.bills, 'bill_ssum'),
  );
}

const sales = 'com.kelo.app.service.quotasale';

service(`${sales}.QueryDepotSaleInfoService`, { form: 'invoke', keys: `${own} date type=0` }, (ask) =>
  soldOrders(ask, scopeAsked(ask, '1'), ask.db.bills, 'CLOTHING_LIST'),
);

const dayRow = ({ date, amount, items, percent }: DaySales) => ({
  plan_date: date,
  bill_num: items,
  COMPLETE: amount,
  percents: percent,
});

// The call's `type` isn't the period type: 1 asks for a week, which is "2" in `scopeAsked`, and 2
// for a month, "3" there. For a week, `date` has to hold the week's name.
service(`${sales}.QueyClerkZBInfoService`, { form: 'invoke', keys: [`${own} date year type=1`, `${own} date type=2`] }, (ask) =>
  salesByDay(ask.db, scopeAsked(ask, ask.text('type') === '1' ? '2' : '3'), ask.db.bills).map(dayRow),
);

service(`${sales}.PageQueyClerkZBInfoYearService`, { form: 'invoke', keys: `${own} date pagesize=366` }, (ask) => {
  const { data, total } = ask.page(salesByDay(ask.db, scopeAsked(ask, '5'), ask.db.bills));
  const rows = data.map(({ date, amount, items, percent }) => ({
    PLAN_DATE: date,
    BILL_NUM: items,
    COMPLETE: amount,
    PERCENTS: percent,
  }));
  return { data: rows, total };
});

// `scopeAsked` finds a week by exactly these names, and refuses one that the year doesn't have.
service('com.kelo.app.service.week.GetWeekService', { form: 'invoke', keys: 'year' }, ({ number }) =>
  weeksOf(number('year')).map(({ name }) => name),
);
