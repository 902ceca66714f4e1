/*
 * Adds a card for birthdays to the analysis and fills it with a second breakdown, next to the
 * usual one.
 */
import { $, basePage, changePage } from 'core';
import { showBreakdown } from '../../_breakdown';
import { asked } from '../../_scope';
import type { page } from './vip_analysis';

const base = basePage<typeof page>();

/** This edition also shows what members bought in the month of their birthday. */
changePage<typeof page>({
  ready() {
    $('.breakdown')
      .parent()
      .after(
        '<div class="card"><div class="card-head"><div class="card-title">生日月会员回店</div></div><div class="birthdays record"></div></div>',
      );
    // The card must be in place by now, because this call starts the search.
    base.ready();
  },

  // The second query ignores the chosen tab and sends 7 each time.
  getPieData() {
    base.getPieData();
    showBreakdown({ at: '.birthdays', chart: 'birthdays', query: ({ dates }) => ({ ...asked(dates), data_type: 7 }) });
  },
});
