import { $, definePage, html, VekApi } from 'core';

export interface SortBarOptions {
  /** Names of the heads with their codes. */
  heads: Record<string, string>;
  /** The code to start with; the first head's unless told otherwise. */
  by?: string;
  /** Each choice is written to the phone's store under this key. */
  keptAs?: string;
  /** Called after a tap. A `list` whose query reads `sort` starts anew without it. */
  changed?: () => void;
}

/**
 * Draws sort heads into the page's `<div class="sort-bar"></div>`, before whatever stands there. Each head remembers its
 * own direction. The goods services take "1" for falling, and so it is in the `sort.raise` of a list's query.
 */
export function sortBar({ heads, by = Object.values(heads)[0], keptAs, changed }: SortBarOptions): void {
  const items = Object.entries(heads).map(
    ([name, code]) =>
      html`<div class="order-item ${code === by ? 'active' : ''}" val="${code}" tap="" role="button">${name}<i class="icon-raise" raise="1"></i></div>`,
  );
  const bar = $('<div class="order-items one-falls ub-f1" onOrderClick="onSortChosen">').html(html`${items}`);
  $('.sort-bar').addClass('common-list-con ub').prepend(bar);
  definePage({
    onSortChosen(order_type: string, head: JQuery) {
      if (keptAs) VekApi.storage(keptAs, JSON.stringify({ order_by: head.attr('val'), order_type }));
      changed?.();
    },
  });
}
