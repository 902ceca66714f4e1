import $ from 'jquery';
import { Vek } from '../../runtime/Vek';
import type { ServerRecord } from '../../runtime/types';
import { error } from '../dialogs';
import { getTemplateHtml } from '../rows';
import { escapeHtml } from '../text';

declare global {
  interface JQuery<TElement = HTMLElement> {
    /**
     * Lets several columns of the class `fixed-cell-left` stay in view side by side while the table scrolls sideways.
     * Call it after rows were added: they may have made the columns wider.
     */
    initeFixtable(): this;
  }
}

$.fn.initeFixtable = function (this: JQuery) {
  return this.find('.table-main').each((_, table) => {
    let left = 0;
    $(table).find('.table-row').first().children('.fixed-cell-left').each((index, cell) => {
      table.style.setProperty(`--left-${index + 1}`, `${left}px`);
      left += cell.offsetWidth;
    });
  });
};

export interface SumColumn {
  /** The field that the column shows. */
  code: string;
  colText?: string;
  cls?: string;
  /** False leaves the column out of the sums. */
  isSum?: boolean;
  /** What the sum row says in the first column. */
  sumText?: string;
}

export interface SumTableOptions {
  /** An element of the class `sum-table`, or one that holds it. */
  el: string | Element | JQuery;
  cols: SumColumn[];
  datas: ServerRecord[];
  /** Fields that each row carries as attributes. */
  attrs?: string[];
  row_cls?: string;
  /** Row templates in place of the made ones, with fields as `${cb:name}`. */
  tmpl?: string;
  sumtmpl?: string;
  h_html?: string;
}

const row = (kind: string, cells: string[], { cols, row_cls = '' }: SumTableOptions, attributes = '') =>
  `<div class="ub sum-table-item sum-table-${kind} ${row_cls}" ${attributes}>${
    cells.map((cell, index) => `<div class="tcenter sum-table-col ${cols[index].cls ?? ''}">${cell}</div>`).join('')}</div>`;

const field = (name: string) => `\${cb:${name}}`;

function show(record: ServerRecord, [, name]: [string, string]): string {
  const value = Vek.getVal(record, name, '1');
  // An article number such as "00123" has to keep its form.
  const hasDecimals = Vek.isNumber(value) && String(value).includes('.');
  return escapeHtml(hasDecimals ? Vek.getFloatValue(value) : value);
}

interface SumTable {
  datas: ServerRecord[];
  /** The sums by column. */
  sum: Record<string, number>;
}

/** Draws records as a table with a row of sums. */
export function getSumTableHtml(options: SumTableOptions, callback?: (table: SumTable) => void): void {
  const { el, cols, datas, attrs = [] } = options;
  if (!cols?.length) return error({ success: false, msg: '表格列配置不能为空' });
  const sum: SumTable['sum'] = {};
  for (const { code, isSum } of cols) {
    const values = datas.map((record) => Vek.getVal(record, code, '1')).filter(Vek.isNumber);
    if (isSum === false || !values.length) continue;
    sum[code] = values.reduce((total, value) => Vek.getFloatValue(total + Vek.getFloatValue(value)), 0);
  }
  const fields = cols.map(({ code }) => field(code));
  const head = options.h_html ?? row('head', cols.map(({ colText }) => escapeHtml(colText)), options);
  const body = options.tmpl ?? row('list-item', fields, options, attrs.map((name) => `${name}="${field(name)}"`).join(' '));
  const foot = options.sumtmpl ?? row('sumrow', [escapeHtml(cols[0].sumText ?? '合计'), ...fields.slice(1)], options);
  const rows = getTemplateHtml(body, datas, show);
  const list = rows ? rows + getTemplateHtml(foot, sum, show) : '<div class="nodata">暂无数据</div>';
  $(el as string).find('.sum-table').addBack('.sum-table').html(`${head}<div class="sum-table-list">${list}</div>`);
  callback?.({ datas, sum });
}
