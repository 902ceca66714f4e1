// A form for a person's data. A tap on a row opens an editor.
import { $, html, type Markup, type ServerRecord } from 'core';
import { form } from 'kit';

export interface Row {
  /** The name of the field in the record. */
  name: string;
  label: string;
  /** Asks for a new value and fills the row. Without this function the row is read-only. */
  edit?: (row: Row) => Promise<unknown>;
  placeholder?: string;
  /** Options that can be tapped in the row itself. */
  options?: [value: string, label: string][];
  isRequired?: boolean;
}

const drawn = new Map<string, Row>();

function valueMarkup({ name, options, placeholder = '' }: Row): Markup {
  if (!options)
    return html`<output class="form-value" placeholder="${placeholder}"></output><input type="hidden" name="${name}">`;
  const marks = options.map(
    ([value, label]) => html`<span class="vek-op radio" tap="onVekOpClick" val="${value}">${label}</span>`,
  );
  return html`<div class="form-value vek-ops" name="${name}">${marks}</div>`;
}

const rowMarkup = (row: Row) =>
  html`<div class="form-row ${row.isRequired && 'must'}"><span class="form-label">${row.label}</span>${valueMarkup(row)}</div>`;

/** Fills the page's `<form>` with a block for each list of rows. */
export function drawRows(...blocks: Row[][]): void {
  $('form').html(blocks.map((rows) => html`<div class="form">${rows.map(rowMarkup)}</div>`));
  for (const row of blocks.flat()) {
    drawn.set(row.name, row);
    if (row.edit) form.rowOf(row.name).attr('tap', 'onClerkRowClick');
  }
}

export const fillRows = (record: ServerRecord): void => form.fillFrom(record, { shift_id: 'shift_name' });

/** The values of the rows as last loaded or saved, to find out which ones the user has changed. */
let settled = new Map<string, string>();
export const settle = (): void => void (settled = new Map([...drawn.keys()].map((name) => [name, rowValue(name)])));
export const isTouched = (name: string): boolean => settled.has(name) && settled.get(name) !== rowValue(name);

/** Lets `fill` show the server's present record, and puts back the values that the user has changed. */
export function refill(fill: () => void): void {
  const own = [...drawn.keys()].filter(isTouched).map((name) => [name, rowValue(name), form.shown(name)] as const);
  fill();
  settle();
  for (const row of own) form.fill(...row);
}

/** The value of a row. Blanks at its ends are kept, because they may belong to a password. */
export const rowValue = (name: string): string => (drawn.get(name)?.options ? form.value(name) : String(form.field(name).val()));

/** The values of all rows. The server sends names such as `clerk_remark`, but expects `user_remark`. */
export const gather = (): Record<string, string> =>
  Object.fromEntries([...drawn.keys()].map((name) => [name.replace(/^clerk_/, 'user_'), rowValue(name)]));

export async function openRow(name: string): Promise<void> {
  const row = drawn.get(name);
  await row?.edit?.(row);
}

export const onClerkRowClick = (_: unknown, row: HTMLElement): Promise<void> => openRow($(row).find('[name]').attr('name')!);
