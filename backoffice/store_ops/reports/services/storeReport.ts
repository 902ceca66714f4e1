/*
 * Serves the day, month, year and clerk figures of a store's daily report, and accepts new
 * reports. The four queries share one handler, which checks the date, settles which store may be
 * read and passes both on to a function for the figures. Access has two stages: `hasShared` lets a
 * caller through if the store has shared any report, and `storeRead` then looks at the asked day.
 */
import { askedStore } from '../../../stores/staff';
import { addReport } from '../../../community/sales/writing';
import { byId } from '../../../server/lookup';
import { type Caller, worksFor } from '../../../server/rights';
import { type Ask, Refusal, service } from '../../../server/service';
import type { Store } from '../../../stores/tables/places';
import { clerkRanking, dayFigures, monthFigures, yearFigures } from '../storeFigures';

const reports = 'com.kelo.app.service.report';

function dateAsked({ text }: Ask): string {
  const date = text('date').slice(0, 10);
  // The figures cut year, month and day out of this text by position, so another format would give
  // wrong periods instead of an error.
  if (!/^\d{4}-\d\d-\d\d$/.test(date)) throw new Refusal('日期不正确');
  return date;
}

/** True when the caller works for the store, or when the store has shared a report. */
const hasShared = (caller: Caller, id: string): boolean =>
  !byId(caller.db.stores, id) ||
  worksFor(caller, id) ||
  caller.db.storeReports.some(({ shared, storeId }) => shared && storeId === id);

/** The store that the call names. Everybody who may read the store's shared report of this day may see its figures too. */
function storeRead(ask: Ask, date: string): Store {
  const { db, store } = ask;
  // Without a store in the call, the id is undefined and matches no report, which is why `store!`
  // holds in the shared case. If this day's report isn't shared, `askedStore` decides.
  const isShared = db.storeReports.some((report) => report.shared && report.storeId === store?.id && report.date === date);
  return isShared ? store! : askedStore(ask);
}

/**
 * These functions must all take the database, the store's id and the date, in this order, since
 * the loop below calls them alike.
 */
const answers = {
  QueryReportDayService: dayFigures,
  QueryReportMonthService: monthFigures,
  QueryReportYearService: yearFigures,
  QueryClerkSaleTopService: clerkRanking,
};
for (const [name, figuresOf] of Object.entries(answers)) {
  service(`${reports}.${name}`, { form: 'invoke', keys: 'depot_id date', whose: { depot_id: hasShared } }, (ask) => {
    const date = dateAsked(ask);
    return figuresOf(ask.db, storeRead(ask, date).id, date);
  });
}

service(
  'keloBrelService.service.report.DepotdayRptAddService',
  {
    form: 'invoke',
    keys: 'depot_id date_year date_mon date_day rmark create_name sale_csums sale_vipsums sale_cnum day_plancsum bill_cnt=0',
  },
  (ask) => {
    const date = ['date_year', 'date_mon', 'date_day'].map((part) => ask.text(part)).join('-');
    addReport(ask, date, { summary: ask.text('rmark') });
  },
);
