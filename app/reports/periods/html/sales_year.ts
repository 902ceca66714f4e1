/*
 * Describes the year's sales page to salesPage, with its services and the pattern for its days.
 */
import { period } from '../_period';
import { year } from '../_periodKinds';
import { salesPage } from '../_targets';

const services = 'com.kelo.app.service';

export const page = salesPage({
  kind: year,
  summary: 'keloBrelService.quota.QueryClerkQuotaYearService',
  names: ['全年'],
  ranking: `${services}.topsale.QueryDepotSaleYearTopService`,
  days: {
    service: `${services}.quotasale.PageQueyClerkZBInfoYearService`,
    // Even the days of a leap year fit on one page.
    query: () => ({ date: period().value, pagesize: 366 }),
    pattern: 'yyyy-MM-dd',
  },
});
