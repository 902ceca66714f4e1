import $ from 'jquery';
import { Lang } from '../runtime/Lang';
import { Vek } from '../runtime/Vek';
import type { ServerRecord } from '../runtime/types';
import { escapeHtml, Markup } from './html';

/**
 * Returns the value of a "cb:" field. The arguments are the record, the key with and without "cb:", the row's index and
 * the number of rows.
 */
type ValueCallback = (record: any, key: [whole: string, name: string], index: number, count: number) => unknown;

interface Row {
  record: unknown;
  index: number;
  count: number;
  callback?: ValueCallback;
}

/** A part of the template: fixed markup, or a function that returns the value of a field in a row. */
type Piece = string | ((row: Row) => string);

const after = (key: string, mark: string) => key.slice(key.indexOf(mark) + mark.length);

const textOf = (value: unknown): string => {
  if (typeof value === 'string') return value === 'null' || value === 'NULL' ? '' : value;
  if (value === undefined || value === null || Number.isNaN(value)) return '';
  return typeof value === 'object' || typeof value === 'function' ? '' : String(value);
};

const markupOf = (value: unknown) => (value instanceof Markup ? value.toString() : escapeHtml(textOf(value)));

/** Makes a function that reads a field in any letter case; `vip_name` is also found as `vipName`. */
function fieldReader(key: string): (row: Row) => string {
  const joined = Vek.trimUnderLine(key, true);
  return ({ record }) => markupOf(Vek.getVal(record, key, '1') ?? (joined === key ? undefined : Vek.getVal(record, joined, '1')));
}

function piece(key: string): Piece {
  if (key.includes('index:')) return ({ index }) => String(index);
  if (key.includes('lang:')) return () => Lang.get(after(key, 'lang:')) ?? '';
  if (!key.includes('cb:')) return fieldReader(key);
  const name = after(key, 'cb:');
  const read = fieldReader(name);
  return (row) => (row.callback ? markupOf(row.callback(row.record, [`cb:${name}`, name], row.index, row.count)) : read(row));
}

const compiled = new Map<string, Piece[]>();

function compile(template: string): Piece[] {
  let pieces = compiled.get(template);
  if (!pieces) {
    pieces = template.split(/\$\{([^}]*)\}/).map((text, at) => (at % 2 ? piece(text) : text));
    compiled.set(template, pieces);
  }
  return pieces;
}

const isNo = (value: unknown) => [false, 0, '', '0'].includes(value as string);

/**
 * Makes the markup of one row for each record. In the template `${field}` stands for a field, `${index:}` for the row's
 * index from 0, `${lang:TERM}` for a business word, and `${cb:name}` for a value that `callback` returns. Every value
 * is escaped, unless it is markup of the tag `html` or of another template.
 *
 * `becall` is called with each record before its row is made. If it returns false, the row is left out; if it returns a
 * record with `tmpl`, this template is used from there on. `afcall` gets the markup of each row.
 */
export function getTemplateHtml(
  tmpl: string,
  datas: ServerRecord[] | ServerRecord | null | undefined,
  callback?: ValueCallback | null,
  becall?: ((record: any) => unknown) | null,
  afcall?: ((markup: string, record: any) => void) | null,
): Markup {
  if (typeof tmpl !== 'string') return new Markup('');
  const records = Array.isArray(datas) ? datas : Vek.isObject(datas) ? [datas] : [];
  const row: Row = { record: null, index: 0, count: records.length, callback: callback ?? undefined };
  let pieces = compile(tmpl);
  let html = '';
  records.forEach((record, index) => {
    const before = becall?.(record);
    if (isNo(before)) return;
    if (Vek.isObject(before) && typeof before.tmpl === 'string') {
      pieces = compile(before.tmpl);
      if (isNo(before.res)) return;
    }
    row.record = record;
    row.index = index;
    let markup = '';
    for (const one of pieces) markup += typeof one === 'string' ? one : one(row);
    afcall?.(markup, record);
    html += markup;
  });
  return new Markup(html);
}

/**
 * Makes rows as elements that are linked to their record: a function that the row names with `tap` gets the record.
 * Besides the record's fields the template can use those that `fields` adds; `${cb:name}` reads only the latter. An
 * element whose attribute `if` is empty, "0" or "false" is left out.
 */
export function createRows<T extends ServerRecord>(
  template: string,
  records: T[],
  fields?: (record: T, index: number) => ServerRecord,
): HTMLElement[] {
  const added = records.map((record, index) => fields?.(record, index) ?? {});
  const shown = fields ? records.map((record, index) => ({ ...record, ...added[index] })) : records;
  const rows: HTMLElement[] = [];
  let next = 0;
  getTemplateHtml(
    template,
    shown,
    (_, [, name], index) => added[index]![name],
    null,
    (markup) => {
      const box = document.createElement('template');
      box.innerHTML = markup;
      for (const element of box.content.querySelectorAll('[if]')) {
        if (isNo(element.getAttribute('if')) || element.getAttribute('if') === 'false') element.remove();
        else element.removeAttribute('if');
      }
      for (const row of [...box.content.children] as HTMLElement[]) {
        $.data(row, 'record', records[next]);
        rows.push(row);
      }
      next++;
    },
  );
  return rows;
}
