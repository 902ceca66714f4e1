import { $, definePage, html, VekApi } from 'core';

/** The code of the chosen head, and its direction: "1" is falling. */
export interface Order {
  order_by: string;
  order_type: string;
}

interface SortBarOptions {
  /** The heads' names with their codes. An empty code stands for the server's own order, which has no direction. */
  heads: Record<string, string>;
  /** The code of the head that is chosen at first; by default the first one. */
  by?: string;
  /** The codes of the heads that sort in rising order at first. */
  rising?: string[];
  /** The key in the phone's store under which each choice is kept. */
  keptAs?: string;
  /** Called after a tap on a head. A `list` whose query reads `sort` loads anew by itself. */
  changed?: (order: Order) => void;
}

/**
 * Draws sort heads at the beginning of the page's `<div class="sort-bar"></div>`. Each head remembers its own
 * direction. "1" means falling, as the services of goods and members take it, also in the `sort.raise` of a list's
 * query.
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
