/*
 * Adds a choice between new and old members to the analysis. The active tab is read whenever the
 * breakdown is asked for or a row is opened, so both use the same kind.
 */
import { $, basePage, changePage, definePage } from 'core';
import { showBreakdown } from '../../_breakdown';
import { asked } from '../../_scope';
import type { page } from './vip_analysis';

const base = basePage<typeof page>();
/** Only the figure of purchases tells new members from old ones. */
const hasKinds = (data_type: string) => data_type === '4';
const kind = () => $('.member-kinds > .active').attr('val');

const nolvaPage = definePage({ onVipTabClick: () => nolvaPage.getPieData() }) as typeof page & { onVipTabClick(): void };

changePage<typeof page>({
  ready() {
    $('.types').after(`<div class="member-kinds common-tabs" onCommonTabClick="onVipTabClick">
      <div class="common-tab" val="1" tap="">新会员</div><div class="common-tab active" val="2" tap="">老会员</div>
    </div>`);
    // This starts the search, so the tabs are put in first.
    base.ready();
  },

  getPieData() {
    showBreakdown({
      at: '.breakdown',
      chart: 'pic',
      // With tab "4" the kinds are shown and "2" is sent until another is tapped; other tabs hide
      // them and send "-2".
      query({ tab, dates }) {
        $('.member-kinds').toggleClass('dn', !hasKinds(tab));
        return { ...asked(dates), data_type: tab, vip_type: hasKinds(tab) ? kind() : '-2' };
      },
    });
  },

  paramsOf: (row) => ({ ...base.paramsOf(row), ...(hasKinds(row.data_type) && { vip_type: kind() }) }),
});
