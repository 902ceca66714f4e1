/*
 * Counts sales within the period that getSalesPeriod() gives, and shows a hint about it when the
 * period has years.
 */
import { $, changePage } from 'core';
import { getSalesPeriod, periodHint } from '../../shared/salesPeriod';
import type { page } from './index_style';

changePage<typeof page>({
  async getQueryDateRange() {
    const period = await getSalesPeriod();
    if (period) $('.hint').text(periodHint(period)).toggleClass('dn', !period.years);
    // Without a period this is undefined, which makes the goods request fail.
    return period;
  },
});
