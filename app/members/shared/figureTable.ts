import { html, type Markup } from 'core';

/**
 * The column by which a table is sorted, and the direction of each column. At first the direction is "1", from the largest to the
 * smallest.
 */
export interface TableOrder {
  by: string;
  raises: Record<string, string>;
}

interface FigureTable {
  /** The heads of the columns that stay in view. */
  names: string[];
  /** The columns with the figures, and the codes to sort by. */
  columns: { name: string | Markup; code: string }[];
  order: TableOrder;
  /** Each row has one cell for each column. Without `rows` the page fills `.table-body` itself. */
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

/** The table's order after a tap on the head of a column. */
export const orderAfter = ({ raises }: TableOrder, raise: string, head: JQuery): TableOrder => {
  const by = head.attr('val')!;
  return { by, raises: { ...raises, [by]: raise } };
};
