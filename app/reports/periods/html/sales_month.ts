/*
 * Describes the month's sales page to salesPage; the query is a function, so the month is read
 * when it is called.
 */
import { period } from '../_period';
import { month } from '../_periodKinds';
import { salesPage } from '../_targets';

const services = 'com.kelo.app.service';

export const page = salesPage({
  kind: month,
  summary: `${services}.quota2.QueryQuotaInfo_MonthService`,
  names: ['当月'],
  ranking: `${services}.topsale.QueryDepotSaleMonthTopService`,
  days: { service: `${services}.quotasale.QueyClerkZBInfoService`, query: () => ({ date: period().value, type: 2 }) },
});
