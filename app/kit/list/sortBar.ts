import { $, definePage, html, VekApi } from 'core';

/** The code of a head, and its direction: "1" falls. */
export interface Order {
  order_by: string;
  order_type: string;
}

interface SortBarOptions {
  /** Names of the heads with their codes. An empty code is the server's own order, which has no direction. */
  heads: Record<string, string>;
  /** The code to start with; the first head's unless told otherwise. */
  by?: string;
  /** The codes of the heads that rise at first. */
  rising?: string[];
  /** Each choice is written to the phone's store under this key. */
  keptAs?: string;
  /** Called after a tap. A `list` whose query reads `sort` starts anew without it. */
  changed?: (order: Order) => void;
}

/**
 * Draws sort heads into the page's `<div class="sort-bar"></div>`, before whatever stands there. Each head remembers its
 * own direction. The services of goods and members take "1" for falling, and so it is in the `sort.raise` of a list's query.
 */
export function sortBar({ heads, by = Object.values(heads)[0], rising = [], keptAs, changed }: SortBarOptions): void {
  const items = Object.entries(heads).map(([name, code]) => {
    const arrow = code && html`<i class="icon-raise" raise="${rising.includes(code) ? '0' : '1'}"></i>`;
    return html`<div class="order-item ${code === by ? 'active' : ''}" val="${code}" tap="" role="button">${name}${arrow}</div>`;
  });
  const bar = $('<div class="order-items one-falls ub-f1" onOrderClick="onSortChosen">').html(html`${items}`);
  $('.sort-bar').addClass('common-list-con ub').prepend(bar);
  definePage({
    onSortChosen(order_type: string, head: JQuery) {
      const order = { order_by: head.attr('val')!, order_type };
      if (keptAs) VekApi.storage(keptAs, JSON.stringify(order));
      changed?.(order);
    },
  });
}
