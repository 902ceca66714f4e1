import { askedStore } from '../../../attendance/people';
import { day, now } from '../../../server/days';
import { type Ask, Refusal, service } from '../../../server/service';
import { enteredIn } from '../../../store_ops/entries/counting';
import { clerkRanking, dayFigures } from '../../../store_ops/reports/storeFigures';
import { manages, reportAsked, stylesSold } from '../reading';
import { rivalBrands, rivalSales } from '../rivals';

const comments = 'com.kelo.service.comment';
const circle = 'com.kelo.app.service.comment';
const details = 'keloBrelService.service.report';

// A report that was sent.

const ofReport = { form: 'invoke', keys: 'rpt_id' } as const;
const ofStoreReport = { form: 'invoke', keys: 'rpt_id department_id date' } as const;

service(`${comments}.QueryVisitorsFlowrateService`, ofStoreReport, (ask) => {
  const { entered, fittings, ranking, summary } = reportAsked(ask);
  return [{ jd_nums: entered, sc_nums: fittings, ranking, rmark: summary }];
});

service(`${comments}.ShowBrandSalesService`, ofStoreReport, (ask) => {
  const { storeId, date, rivals } = reportAsked(ask);
  const names = new Map(rivalBrands(ask.db).map(({ code, name }) => [code, name]));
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

const styleRows = ({ db }: Ask, storeId: string, date: string) =>
  stylesSold(db, storeId, date).map(({ picture, pieces }) => ({ billsub_nums: pieces, clothing_img: picture }));

service(`${details}.QueryDepReportSalesClothingService`, ofReport, (ask) => {
  const { storeId, date } = reportAsked(ask);
  return styleRows(ask, storeId, date);
});

// Writing today's.

/** A store's manager alone writes and shares its reports. */
function refuseOthers({ user }: Ask, storeId: string): void {
  if (!manages(user, storeId)) throw new Refusal('只有店长可以发送店铺日报');
}

service(`${comments}.JudgeDailyService`, { form: 'invoke', keys: 'depot_id' }, (ask) => {
  const { id } = askedStore(ask);
  return ask.db.storeReports
    .filter((report) => report.storeId === id && report.date === day())
    .map((report) => ({ id: report.id, days: report.date }));
});

service('com.kelo.kav.app.service.dress.QueryEnterSumAndDeptNameService', { form: 'invoke', keys: 'deptId' }, (ask) => {
  const { id, name } = askedStore(ask);
  const isToday = ({ storeId, at }: { storeId: string; at: string }) => storeId === id && at.startsWith(day());
  return {
    enterSum: enteredIn(ask.db.entries.filter(isToday)),
    fittingCount: ask.db.fittings.filter(isToday).length,
    deptName: name,
  };
});

service('com.kelo.kav.app.service.finishing_rate.DepSalesClothingService', { form: 'invoke', keys: 'dep_id date' }, (ask) =>
  styleRows(ask, askedStore(ask).id, ask.text('date')),
);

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
    const { db, user, text } = ask;
    const { id: storeId } = askedStore(ask);
    refuseOthers(ask, storeId);
    const date = text('date_str');
    if (!/^\d{4}-\d\d-\d\d$/.test(date) || date > day()) throw new Refusal('日期不正确');
    if (db.storeReports.some((report) => report.storeId === storeId && report.date === date))
      throw new Refusal('今日日报已经发送过了');
    const told: { brand_id: string; day_sums: string }[] = ask.json('str') ?? [];
    const id = db.newId();
    db.storeReports.push({
      id,
      storeId,
      date,
      summary: text('mark'),
      createdBy: user.id,
      createdAt: now(),
      entered: text('jd_nums'),
      fittings: text('sc_nums'),
      ranking: text('ranking'),
      rivals: told.map(({ brand_id, day_sums }) => ({ brandId: brand_id, amount: Number(day_sums) || 0 })),
      shared: false,
    });
    return { sequence: id };
  },
);

service(`${circle}.VQ_Depotday_RptShareService`, { form: 'invoke', keys: 'id' }, (ask) => {
  const report = reportAsked(ask);
  refuseOthers(ask, report.storeId);
  if (!report.createdAt.startsWith(day())) throw new Refusal('日报只能在提交当天分享');
  report.shared = true;
});
