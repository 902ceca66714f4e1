import $ from 'jquery';
import { Vek } from '../../runtime/Vek';
import type { ServerRecord } from '../../runtime/types';
import { error } from '../dialogs';
import { getTemplateHtml } from '../rows';
import { escapeHtml } from '../html';
import { scrollByMouse } from './press';

interface SumColumn {
  /** The field that the column shows. */
  code: string;
  colText?: string;
  cls?: string;
  /** False leaves the column out of the sums. */
  isSum?: boolean;
  /** The text of the sum row in the first column. */
  sumText?: string;
}

interface SumTableOptions {
  /** The element of the class `sum-table`, or one that contains it. */
  el: string | Element | JQuery;
  cols: SumColumn[];
  datas?: ServerRecord[];
  /** Fields that each row carries as attributes. */
  attrs?: string[];
  row_cls?: string;
  /**
   * Templates for the rows in place of the usual ones, with fields as `${cb:name}`. The page can also define them, with
   * the ids "sum-table-tmpl", "sum-table-sum-tmpl" and "sum-table-head-tmpl".
   */
  tmpl?: string;
  sumtmpl?: string;
  h_html?: string;
}

interface SumTable {
  datas: ServerRecord[];
  /** The sums by the fields of their columns. */
  sum: Record<string, number>;
  /** The markup of the head, of the records' rows and of the row of sums. */
  h_html: string;
  m_html: string;
  s_html: string;
}

const setting = (column: SumColumn, key: keyof SumColumn) => Vek.getVal(column, key, '1');
/** Columns may come from the server. A brace in a field's name would end the placeholder too early. */
const field = (name: string) => `\${cb:${name.replaceAll('}', '')}}`;
const valueOf = (record: ServerRecord, name: string) => Vek.getVal(record, name, true);

/** The template of a row, with a cell for each column. */
function row(
  kind: string,
  options: SumTableOptions,
  text: (column: SumColumn, code: string, index: number) => string,
  attrs: string[] = [],
) {
  const cells = options.cols.map((column, index) => {
    const code = setting(column, 'code');
    if (!code || typeof code !== 'string') throw new Error('code不能为空');
    return `<div class="tcenter sum-table-col ${escapeHtml(setting(column, 'cls'))}">${text(column, code, index)}</div>`;
  });
  const attributes = attrs.map((name) => ` ${name}="${field(name)}"`).join('');
  return `<div class="ub sum-table-item sum-table-${kind} ${escapeHtml(options.row_cls)}"${attributes}>${cells.join('')}</div>`;
}

function templatesOf(options: SumTableOptions): { head: string; body: string; foot: string } {
  const sumCell = (column: SumColumn, code: string, index: number) =>
    index ? field(code) : escapeHtml(setting(column, 'sumText') || '合计');
  return {
    head:
      options.h_html ||
      $('#sum-table-head-tmpl').html() ||
      row('head', options, (column) => escapeHtml(setting(column, 'colText'))),
    body: options.tmpl || $('#sum-table-tmpl').html() || row('list-item', options, (_, code) => field(code), options.attrs),
    foot: options.sumtmpl || $('#sum-table-sum-tmpl').html() || row('sumrow', options, sumCell),
  };
}

function show(record: ServerRecord, [, name]: [string, string]): unknown {
  const value = valueOf(record, name);
  // Only numbers with decimals are rounded. An article number as "00123" must stay as it is.
  const hasDecimals = Vek.isNumber(value) && String(value).includes('.');
  return hasDecimals ? Vek.getFloatValue(value) : value;
}

/** Adds the rounded values, so that the sum agrees with the numbers in its column. */
function sumsOf(datas: ServerRecord[], cols: SumColumn[]): SumTable['sum'] {
  const sum: SumTable['sum'] = {};
  for (const column of cols.filter((one) => setting(one, 'isSum') !== false)) {
    const code = setting(column, 'code');
    const values = datas.map((record) => valueOf(record, code)).filter(Vek.isNumber);
    if (values.length) sum[code] = values.reduce((total, value) => Vek.getFloatValue(total + Vek.getFloatValue(value)), 0);
  }
  return sum;
}

/**
 * Draws records as a table with a row of sums. A table that is already drawn stays as it is; to draw it again, remove
 * the attribute `_sumtable` from `el`.
 */
export function getSumTableHtml(options: SumTableOptions, callback?: (table: SumTable) => void): void {
  if (!Array.isArray(options.cols) || !options.cols.length) return error({ success: false, msg: '表格列配置不能为空' });
  const container = $(options.el as string);
  if (container.attr('_sumtable') === '1') return;
  const datas = Array.isArray(options.datas) ? options.datas : [];
  const { head: h_html, body, foot } = templatesOf(options);
  const sum = sumsOf(datas, options.cols);
  const [m_html, s_html] = [getTemplateHtml(body, datas, show), getTemplateHtml(foot, sum, show)].map(String);

  const table = container
    .find('.sum-table')
    .addBack('.sum-table')
    .each((_, area) => scrollByMouse(area));
  const rows = m_html ? m_html + s_html : '<div class="nodata">暂无数据</div>';
  table.html(`${h_html}<div class="sum-table-list">${rows}</div>`);
  if (m_html) container.attr('_sumtable', '1');
  table.attr('state', m_html ? '1' : null);
  callback?.({ datas, sum, h_html, m_html, s_html });
}
