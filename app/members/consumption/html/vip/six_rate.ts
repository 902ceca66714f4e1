/*
 * Draws the member counts of each card type for the period of the chosen tab, below a summary. The
 * two parts load separately, so one can fail while the other is shown. A tap on a count opens its
 * members, with the count's code, the period, the card type and the role as parameters.
 */
import { $, definePage, html, type ServerRecord, VekApiUI } from 'core';
import { list, record, text } from 'kit';
import { askAsOwnRole, counts, dataService, role_id } from '../../_counts';

const asking = (service: string) => (params: ServerRecord) => askAsOwnRole(service, text(params, 'timetype'));

/** How the number of members has changed for each card type. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: asking('com.kelo.app.service.vipLdv.VipLdvTopQueryService'),
      at: '.top',
      row: 'top',
      query: ({ tab }) => ({ timetype: tab }),
    });
    list({
      service: asking(dataService),
      at: '.table-body',
      row: 'rate',
      query: ({ tab }) => ({ timetype: tab }),
      // The code that is written into a cell here is what `onSixItemClick` reads back to know
      // which count was tapped.
      fields: (row) => ({ counts: html`${counts.map(({ code, field }) => page.drawCount(text(row, field), code))}` }),
    });
  },

  /** A count of 0 has no members to show, so it can't be tapped. */
  drawCount: (count: string, code: string) =>
    Number(count) ? html`<div tap="onSixItemClick" role="button" code="${code}">${count}</div>` : html`<div>${count}</div>`,

  onSixItemClick(row: ServerRecord, cell: HTMLElement) {
    const dateFilter = $('.common-tab.active').attr('val');
    VekApiUI.openWindow('base', 'six-vip', {
      title: '会员列表',
      content: 'html/vip/six_vip',
      filter_condition: cell.getAttribute('code'),
      dateFilter,
      card_id: text(row, 'viptype_id'),
      role_id,
    });
  },
});
