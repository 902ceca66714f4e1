/*
 * Lets phones read a store's daily report, and lets managers write and share it. The reading
 * services find the stored report first and work out sales figures from its store and date, while
 * the writing ones start from the store that askedStore gives. A new report begins unshared:
 * adding answers its id, and a second call with that id shares it.
 */
import { askedStore } from '../../../stores/staff';
import { day } from '../../../server/days';
import { type Ask, Refusal, service, type Takes } from '../../../server/service';
import { clerkRanking, dayFigures } from '../../../store_ops/reports/storeFigures';
import { isReportFor, reportAsked, stylesSold } from '../reading';
import { rivalBrands, rivalSales } from '../rivals';
import { addReport, refuseOthers, trafficOf } from '../writing';

const comments = 'com.kelo.service.comment';
const circle = 'com.kelo.app.service.comment';
const details = 'keloBrelService.service.report';

// Services that read a report.

const ofReport: Takes = { form: 'invoke', keys: 'rpt_id', whose: { rpt_id: isReportFor } };
/**
 * The store and date are accepted but do not choose the report: reportAsked looks at the report's
 * id alone and takes both from the record.
 */
const ofStoreReport: Takes = {
  form: 'invoke',
  keys: 'rpt_id department_id date',
  whose: { rpt_id: isReportFor, department_id: 'anybody: it is the report’s' },
};

service(`${comments}.QueryVisitorsFlowrateService`, ofStoreReport, (ask) => {
  const { entered, fittings, ranking, summary } = reportAsked(ask);
  return [{ jd_nums: entered, sc_nums: fittings, ranking, rmark: summary }];
});

service(`${comments}.ShowBrandSalesService`, ofStoreReport, (ask) => {
  const { storeId, date, rivals } = reportAsked(ask);
  // Maps brand codes to names. A brand that the dictionary doesn't list is shown by its code.
  const names = new Map(rivalBrands(ask.db).map(({ code, name }) => [code, name]));
  // The month's sum ends at the report's date, not today: a report of the 10th adds up what the
  // store's reports from the 1st to the 10th tell of the brand.
  return rivals.map(({ brandId, amount }) => ({
    brand_id: brandId,
    dict_group_name: names.get(brandId) ?? brandId,
    day_sums: amount,
    mon_sums: rivalSales(ask.db, storeId, brandId, date).mon_sums,
  }));
});

service(`${details}.QueryReportDayDetailService`, ofReport, (ask) => {
  const { storeId, date } = reportAsked(ask);
  return dayFigures(ask.db, storeId, date);
});

service(`${details}.QueryReportClerkSaleListService`, ofReport, (ask) => {
  const { storeId, date } = reportAsked(ask);
  return clerkRanking(ask.db, storeId, date);
});

/**
 * Shared by the detail of a stored report and by the page where a report is still being written,
 * so both show the same pieces for the same store and day.
 */
const styleRows = ({ db }: Ask, storeId: string, date: string) =>
  stylesSold(db, storeId, date).map(({ picture, pieces }) => ({ billsub_nums: pieces, clothing_img: picture }));

service(`${details}.QueryDepReportSalesClothingService`, ofReport, (ask) => {
  const { storeId, date } = reportAsked(ask);
  return styleRows(ask, storeId, date);
});

// Services that write today's report.

service(`${comments}.JudgeDailyService`, { form: 'invoke', keys: 'depot_id' }, (ask) => {
  const { id } = askedStore(ask);
  return ask.db.storeReports
    .filter((report) => report.storeId === id && report.date === day())
    .map((report) => ({ id: report.id, days: report.date }));
});

service('com.kelo.kav.app.service.dress.QueryEnterSumAndDeptNameService', { form: 'invoke', keys: 'deptId' }, (ask) => {
  const { id, name } = askedStore(ask);
  // Counted afresh from today's entries and fittings, as no report need exist yet.
  const { entered, fittings } = trafficOf(ask.db, id, day());
  return { enterSum: entered, fittingCount: fittings, deptName: name };
});

service('com.kelo.kav.app.service.finishing_rate.DepSalesClothingService', { form: 'invoke', keys: 'dep_id date' }, (ask) =>
  styleRows(ask, askedStore(ask).id, ask.text('date')),
);

// The sums come from stored reports, so the day's sum stays 0 until today's report with this brand
// has been added.
service(`${comments}.CompetitiveProductSurveyService`, { form: 'invoke', keys: 'department_id brand_id' }, (ask) => [
  rivalSales(ask.db, askedStore(ask).id, ask.text('brand_id'), day()),
]);

service(
  `${circle}.VQ_Depotday_RptAddService`,
  {
    form: 'invoke',
    keys: 'jd_nums sc_nums ranking mark create_name date_str depot_id sequence str{ brand_id day_sums }',
  },
  (ask) => {
    const { text } = ask;
    const rivals: { brand_id: string; day_sums: string }[] = ask.json('str') ?? [];
    // addReport spreads these values over its own, so the numbers sent replace the visitors and
    // fittings that it has counted. An amount that is no number counts as 0: "1200" gives 1200,
    // "12a" gives 0.
    const { id } = addReport(ask, text('date_str'), {
      summary: text('mark'),
      entered: text('jd_nums'),
      fittings: text('sc_nums'),
      ranking: text('ranking'),
      rivals: rivals.map(({ brand_id, day_sums }) => ({ brandId: brand_id, amount: Number(day_sums) || 0 })),
    });
    return { sequence: id };
  },
);

service(`${circle}.VQ_Depotday_RptShareService`, { form: 'invoke', keys: 'id', whose: { id: isReportFor } }, (ask) => {
  const report = reportAsked(ask);
  // The key check on id isn't enough here, because isReportFor lets everybody through once a
  // report is shared.
  refuseOthers(ask.user, report.storeId);
  // What counts is the day of writing, not the day reported on: yesterday's report can still be
  // shared today if it was written today.
  if (!report.createdAt.startsWith(day())) throw new Refusal('日报只能在提交当天分享');
  report.shared = true;
});
