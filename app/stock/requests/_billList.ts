// The lists of a store's requests and transfers: a tab for each state that they come in.
import { $, definePage, html, type Markup, type ServerRecord, VekApiUI } from 'core';
import { type List, list, money, number, request, stateLook, text } from 'kit';
import type { Params } from '../shared/changes';
import { ownStore } from './_user';
import markup from './_billList.html';

interface Asked {
  page: number;
  size: number;
}

interface Tab {
  service: string;
  /** The parameters besides the store and the paging. */
  query?: (asked: Asked) => Params;
  open: (p0670_id: string, bill_id: string) => unknown;
  /** Buttons for the other things that can be done with a bill. */
  actions?: (bill: ServerRecord) => (Markup | false)[];
}

interface BillListOptions {
  tabs: Record<string, Tab>;
  /** The event that tells of a changed bill. */
  event: string;
  /** The field with the name of the other store or warehouse. */
  partner: 'SET_DEPARTMENT_NAME' | 'GET_DEPARTMENT_NAME';
  fields?: (bill: ServerRecord) => ServerRecord;
}

export const keysOf = (bill: ServerRecord): [p0670_id: string, bill_id: string] => [
  text(bill, 'P0670_ID'),
  text(bill, 'BILL_ID'),
];

export function billList({ tabs, event, partner, fields }: BillListOptions): List<ServerRecord> {
  const all = Object.values(tabs);
  let tab = all[0]!;
  $(document.body).append(markup);

  const bills = list({
    row: 'bill',
    tabs: Object.fromEntries(Object.keys(tabs).map((name, at) => [name, at])),
    pageSize: 10,
    service: (params) => request(tab.service, params),
    query({ tab: chosen, page, size, start, end }) {
      tab = all[Number(chosen)]!;
      $(document.body).attr('tab', chosen);
      return { depot_id: ownStore(), start, end, ...tab.query?.({ page, size }) };
    },
    fields(bill) {
      const actions = (tab.actions?.(bill) ?? []).filter(Boolean);
      return {
        partner: text(bill, partner),
        sum: money(number(bill, 'BILL_SSUM')),
        look: stateLook(text(bill, 'STATE_NAME')),
        hasLinks: actions.length > 0,
        links: html`${actions}`,
        ...fields?.(bill),
      };
    },
  });

  definePage({ openBill: (bill: ServerRecord) => tab.open(...keysOf(bill)) });
  VekApiUI.addEventCallback(event, bills.refresh);
  return bills;
}

/** Opens a bill for reading only. */
export function view(name: string, tmpl: string, [p0670_id, bill_id]: [string, string]): void {
  VekApiUI.openWindow('base', name, { title: '单据明细', content: 'html/order/common/detail', p0670_id, bill_id, tmpl });
}
