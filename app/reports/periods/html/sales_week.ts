/*
 * Describes the week's sales page to salesPage, with the services and queries to use.
 */
import { periodKeys } from '../_period';
import { week } from '../_periodKinds';
import { salesPage } from '../_targets';

const services = 'com.kelo.app.service';

export const page = salesPage({
  kind: week,
  summary: `${services}.quota2.QueryQuotaInfo_WeekService`,
  names: ['当周', '当月'],
  ranking: `${services}.topsale.QueryDepotSaleWeekTopService`,
  days: {
    service: `${services}.quotasale.QueyClerkZBInfoService`,
    // The service takes the week's name as date, next to its year.
    query() {
      const { week: date, year } = periodKeys();
      return { date, year, type: 1 };
    },
    decimals: 2,
  },
});
