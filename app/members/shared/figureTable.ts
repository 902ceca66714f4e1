import { html, type Markup } from 'core';

/** By which column a table is sorted, and the direction of each: "1", as it is at first, falls. */
export interface TableOrder {
  by: string;
  raises: Record<string, string>;
}

interface FigureTable {
  /** Heads of the columns that stay in view. */
  names: string[];
  /** Those of the figures, with the codes to sort by. */
  columns: { name: string | Markup; code: string }[];
  order: TableOrder;
  /** Each with a cell a column; without them the page fills `.table-body` itself. */
  rows?: { names: string[]; cells: Markup[]; isTotal?: boolean }[];
}

/** A table wider than the screen. A tap on a head runs the page's `onOrderClick`. */
export const figureTable = ({ names, columns, order: { by, raises }, rows = [] }: FigureTable): Markup => html`
  <div class="common-list-con table-main-con"><div class="cust-table table-main">
    <div class="table-head"><div class="table-row order-items one-falls" onOrderClick="onOrderClick">
      ${names.map((name) => html`<div class="fixed-cell-left">${name}</div>`)}
      ${columns.map(
        ({ name, code }) => html`<div class="order-item ${code === by ? 'active' : ''}" val="${code}" tap="" role="button">
          ${name}<i class="icon-raise" raise="${raises[code] ?? '1'}"></i>
        </div>`,
      )}
    </div></div>
    <div class="table-body">${rows.map(
      (row) => html`<div class="table-row ${row.isTotal ? 'total' : ''}">
        ${row.names.map((name) => html`<div class="fixed-cell-left">${name}</div>`)}${row.cells}
      </div>`,
    )}</div>
  </div></div>`;

/** What the order is after a tap on one of the heads. */
export const orderAfter = ({ raises }: TableOrder, raise: string, head: JQuery): TableOrder => {
  const by = head.attr('val')!;
  return { by, raises: { ...raises, [by]: raise } };
};
