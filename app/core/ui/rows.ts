import $ from 'jquery';
import { Lang } from '../runtime/Lang';
import { Vek } from '../runtime/Vek';
import type { ServerRecord } from '../runtime/types';
import { escapeHtml, Markup } from './html';

/** Answers a "cb:" field: gets the record, the key with and without "cb:", the row's position and the number of rows. */
type ValueCallback = (record: any, key: [whole: string, name: string], index: number, count: number) => unknown;

interface Row {
  record: unknown;
  index: number;
  count: number;
  callback?: ValueCallback;
}

/** A piece of the markup as it stands, or what a field of the row gives. */
type Piece = string | ((row: Row) => string);

const after = (key: string, mark: string) => key.slice(key.indexOf(mark) + mark.length);

const textOf = (value: unknown): string => {
  if (typeof value === 'string') return value === 'null' || value === 'NULL' ? '' : value;
  if (value === undefined || value === null || Number.isNaN(value)) return '';
  return typeof value === 'object' || typeof value === 'function' ? '' : String(value);
};

const markupOf = (value: unknown) => (value instanceof Markup ? value.toString() : escapeHtml(textOf(value)));

/** Reads a field in any letter case, and `vip_name` as `vipName` too. */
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
 * The markup of one row a record. In the template stands `${field}` for a field, `${index:}` for the
 * row's position from 0, `${lang:TERM}` for a term, and `${cb:name}` for what `callback` answers. Every value
 * is escaped, unless it is markup of the tag `html` or of another template.
 *
 * `becall` sees each record before its row: false leaves the row out, and a record with `tmpl` changes the template from
 * there on. `afcall` gets each row's markup.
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
 * Rows as elements that know their record: a function named by `tap` is handed it. Besides the record's fields the
 * template may use those that `fields` adds, and `${cb:name}` takes nothing else. An element whose
 * attribute `if` is empty, "0" or "false" is left out.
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
