/*
 * Labels the chips by position, and changes the page so that it offers no period of its own and
 * gives the panels of its rows the shared sales period.
 */
import { $, changePage } from 'core';
import { getSalesPeriod } from '../../../shared/salesPeriod';
import type { page } from './smooth_unsalable';

$('.vek-op[val]').text((at) => ['畅销', '平销'][at]);

changePage<typeof page>({
  offersOwnPeriod: () => false,

  async getQueryDateRange(row) {
    const period = await getSalesPeriod();
    // Without a number of years the hint keeps its text.
    if (period?.years) $(row).parent().find('.stock-hint').text(`本店近${period.years}年销售与库存信息:`);
    return period;
  },
});
