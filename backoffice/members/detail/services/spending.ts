/*
 * Answers the calls about what a member spends: by year, month, brand or bill, and the sales
 * analysis of one edition. Handlers fetch the member's bills with billsOf and leave the selection
 * by period and the row layout mostly to the helpers in ../spending. Nothing is kept between
 * calls, so figures are summed anew from the bills each time. Some services share one row builder
 * and differ only in the envelope or field names that their callers expect.
 */
import { lineRow } from '../../../cashier/rows';
import { figures, kept, round, salesAmong } from '../../../reports/figures';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { billsOf, billsOfYears, memberOf } from '../member';
import { billsIn, lastMonthsRows, monthsOf, salesRow, spendingRow, structure, styleOf, thisYear, yearsFrom } from '../spending';

/**
 * The const assertion keeps "invoke" a literal type; in a shared object it would otherwise widen
 * to string.
 */
const ofYears = { form: 'invoke', keys: 'vip_id begin_year end_year year' } as const;
const ofYear = { form: 'invoke', keys: 'vip_id year' } as const;

/** Only years with a purchase have a row. */
function yearRows(ask: Ask) {
  const bills = billsOf(ask);
  // Years without bills are dropped before any row is built: purchases in 2023 and 2025 give two
  // rows for the range 2023 to 2025.
  return yearsFrom(ask.number('begin_year'), ask.number('end_year'))
    .filter((year) => billsIn(bills, year).length)
    .map((year) => spendingRow(bills, year));
}

/**
 * Unlike the yearly rows, months without a purchase stay in the list with their sum. The service
 * that numbers months by position relies on this.
 */
function monthRows(ask: Ask) {
  const bills = billsOf(ask);
  return monthsOf(ask.number('year')).map((month) => ({ ...spendingRow(bills, month), date_type: month }));
}

service('keloBrelService.contribution.MamberContributionYearService', ofYears, yearRows);
service('MiraBrelService.Vip.QueryVipYearContributionService', ofYears, (ask) => ({ date: yearRows(ask) }));
service('MiraBrelService.Vip.QueryVipMonthContributionService', ofYear, (ask) => ({ date: monthRows(ask) }));
// monthsOf starts in January without gaps, so position 2 is March and is sent as 3, in the field
// called year.
service('keloBrelService.contribution.MamberContributionService', ofYear, (ask) =>
  monthRows(ask).map(({ history_sale_sum }, at) => ({ year: at + 1, history_sale_sum })),
);

const topic = 'keloBrelService.service.vip';

service(`${topic}.QueryVipNearly12MonthFsumsService`, { form: 'invoke', keys: 'vip_id' }, (ask) => lastMonthsRows(billsOf(ask)));

service(`${topic}.VipRfimService`, { form: 'invoke', keys: 'vip_id' }, (ask) => {
  const { r, f, i, m } = memberOf(ask);
  return [{ vip_r: r, vip_f: f, vip_i: i, vip_m: m }];
});

/** The brands that the member has bought, the latest one first. */
service(`${topic}.QueryVipConsumptionBrandService`, { form: 'invoke', keys: 'vipId' }, (ask) => {
  // A Set keeps the first occurrence of each id, so the brands come out in the order of the bills.
  // The latest brand is first only as long as the bills arrive newest first.
  const ids = kept(billsOf(ask)).flatMap(({ lines }) => lines.map((line) => styleOf(ask.db, line).brandId));
  return [...new Set(ids)].map((brand_id) => ({ brand_id, brand_name: byId(ask.db.brands, brand_id)!.name }));
});

service(`${topic}.QueryVipConsumptionService`, { form: 'invoke', keys: 'vipId brandId queryType' }, (ask) => {
  const { db, text } = ask;
  // Lines are passed on without kept, because structure adds up the quantities itself and drops
  // whatever doesn't end above zero.
  const ofBrand = billsOf(ask).flatMap(({ lines }) => lines.filter((line) => styleOf(db, line).brandId === text('brandId')));
  return structure(db, ofBrand, text('queryType'));
});

service(
  'MiraBrelService.Vip.QueryVipBuyRecordService',
  { form: 'invoke', keys: 'pageIndex pageSize vip_id beg_date end_date' },
  (ask) => {
    const { db, user } = ask;
    // Both totals in the answer cover this whole filtered list, while billList holds one page of
    // it. Summing data instead would make the total change from page to page.
    const bills = billsOf(ask).filter(({ soldAt }) => ask.during(soldAt));
    const { data, total } = ask.page(bills);
    // The discount is the price as a share of the tag price, so 100 on a tag of 200 is 0.5. A line
    // without a tag price gets 1, which avoids dividing by zero.
    const billList = data.map((bill) => ({
      p0670_id: bill.id,
      bill_code: bill.code,
      sale_sum: figures([bill]).amount,
      bill_create_date: bill.soldAt,
      department_id: bill.storeId,
      department_name: byId(db.stores, bill.storeId)!.name,
      department_user_id: byId(db.stores, bill.storeId)!.code,
      chlist: bill.lines.map((line) => ({
        ...lineRow(db, line, user),
        j_price: line.tagPrice,
        discount: line.tagPrice ? round(line.price / line.tagPrice) : 1,
      })),
    }));
    return { data: { billList, all_bill_sum: total, all_sale_sum: figures(bills).amount }, total };
  },
);

// ------------------------------------------------------------------------------------ The sales analysis of one edition

const path = 'mira-service-mobile/api/mobile/vip/sub';

/** `type` 0: the last 365 days; 1: last year; 2: the year before. */
service(`${path}/history`, { form: 'microservice', keys: 'type vipId' }, (ask) => {
  const back = ask.number('type');
  // Type 0 is a sliding window, the others are calendar years: in 2025, type 1 means 2024 and type
  // 2 means 2023. A soldAt with a time sorts after the bare date, so the first day of the window
  // is included.
  const bills = back ? billsIn(billsOf(ask), thisYear() - back) : billsOf(ask).filter(({ soldAt }) => soldAt >= day(-365));
  // No bills give an empty list, not a row of zeros.
  return bills.length ? [salesRow(bills)] : [];
});

/** This year's figures, and last year's up to the same day. */
service(`${path}/contrast`, { form: 'microservice', keys: 'vipId' }, (ask) => {
  const bills = billsOf(ask);
  const now = salesRow(billsIn(bills, thisYear()));
  // The time is cut off before comparing. With it, last year's bills from this very day would sort
  // after the bare date and drop out.
  const before = salesRow(billsIn(bills, thisYear() - 1).filter(({ soldAt }) => soldAt.slice(5, 10) <= day().slice(5)));
  // Growth is a fraction: 1500 after 1000 gives 0.5. Without a positive amount last year there is
  // no base, and the rate is 0.
  return [{ ...now, growth_rate: before.bill_fsums > 0 ? now.bill_fsums / before.bill_fsums - 1 : 0 }, before];
});

/** The member's last two purchases. */
service(`${path}/recent`, { form: 'microservice', keys: 'date vipId' }, (ask) =>
  billsOfYears(ask, salesAmong(billsOf(ask)))
    .slice(0, 2)
    .map((bill) => ({
      ...salesRow([bill]),
      bill_create_date: bill.soldAt.slice(0, 10),
      department_name: byId(ask.db.stores, bill.storeId)!.name,
    })),
);

service(`${path}/consumption`, { form: 'microservice', keys: 'type vipId date' }, (ask) =>
  structure(
    ask.db,
    billsOfYears(ask).flatMap(({ lines }) => lines),
    ask.text('type'),
  ),
);

/** The latest year comes first. */
service(`${path}/contribution/year`, { form: 'microservice', keys: 'vipId date num' }, (ask) => {
  const bills = billsOf(ask);
  // Both ends count, so num 2 in 2025 gives 2025, 2024 and 2023. Years without a purchase keep
  // their row here.
  return yearsFrom(thisYear() - ask.number('num'), thisYear())
    .reverse()
    .map((year) => spendingRow(bills, year));
});

service(`${path}/contribution/month`, { form: 'microservice', keys: 'vipId' }, (ask) => lastMonthsRows(billsOf(ask)));
