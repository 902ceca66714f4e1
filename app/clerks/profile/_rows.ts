// A person's record as a form whose rows open an editor when they are tapped.
import { $, html, type Markup, type ServerRecord } from 'core';
import { form } from 'kit';

export interface Row {
  /** The field of the record. */
  name: string;
  label: string;
  /** Asks for the row's value and fills it. A row without one is only read. */
  edit?: (row: Row) => Promise<unknown>;
  placeholder?: string;
  /** Options to tap in the row itself. */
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

/** Fills the page's `<form>`, a block for each list of rows. */
export function drawRows(...blocks: Row[][]): void {
  $('form').html(blocks.map((rows) => html`<div class="form">${rows.map(rowMarkup)}</div>`));
  for (const row of blocks.flat()) {
    drawn.set(row.name, row);
    if (row.edit) form.rowOf(row.name).attr('tap', 'onClerkRowClick');
  }
}

export const fillRows = (record: ServerRecord): void => form.fillFrom(record, { shift_id: 'shift_name' });

/** What the rows held when they were last the same as the server's record. */
let settled = new Map<string, string>();
export const settle = (): void => void (settled = new Map([...drawn.keys()].map((name) => [name, kept(name)])));
export const isTouched = (name: string): boolean => settled.has(name) && settled.get(name) !== kept(name);

/** Lets `fill` show the server's record as it is now, and leaves what the person has changed. */
export function refill(fill: () => void): void {
  const own = [...drawn.keys()].filter(isTouched).map((name) => [name, kept(name), form.shown(name)] as const);
  fill();
  settle();
  for (const row of own) form.fill(...row);
}

/** What a row keeps, with the blanks that were typed: a password has to arrive as it is shown. */
export const kept = (name: string): string => (drawn.get(name)?.options ? form.value(name) : String(form.field(name).val()));

/** All rows under the names that the server writes by: it tells `clerk_remark` and takes `user_remark`. */
export const gather = (): Record<string, string> =>
  Object.fromEntries([...drawn.keys()].map((name) => [name.replace(/^clerk_/, 'user_'), kept(name)]));

export async function openRow(name: string): Promise<void> {
  const row = drawn.get(name);
  await row?.edit?.(row);
}

export const onClerkRowClick = (_: unknown, row: HTMLElement): Promise<void> => openRow($(row).find('[name]').attr('name')!);
