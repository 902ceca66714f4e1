// The sections of a store's sales report: on the page, and as text for chats.
import { $, html, type Markup, type ServerRecord, Vek } from 'core';
import { text } from 'kit';
import { inTenThousands } from '../../store_ops/shared/figures';

/** The label of a row, and the server's fields for its columns. */
export type Row = [name: string, ...fields: string[]];

export interface Section {
  title?: string;
  /** The headings of a table that compares periods. */
  heads?: string[];
  rows: Row[];
}

/** The fields with amounts in yuan. */
const amounts = new Set(
  `fsums tb_fsums xprice tb_xprice avg_price tb_avg_price kdj tb_kdj plan_sums vip_fsums old_vip_fsums new_vip_fsums th_fsums
  m_all_money m_sales m_vip_money month_target m_last_money last_year avg12_mun this_year_fsums m_last_allmoney`.split(/\s+/),
);

/** The fields that compare the sales with last year or with the period before: their label, and the fields of the comparison. */
const changes: Record<string, [name: string, amount: string, rate: string]> = {
  tb_state_describe: ['同比', 'tb_fsums', 'tb_rate'],
  hb_state_describe: ['环比', 'hb_fsums', 'hb_rate'],
};

/** The former amount and the change since then, such as "同比1.2万元,增长12%". */
function describeChange(figures: ServerRecord, field: string): string {
  const [name, amount, rate] = changes[field]!;
  const former = Vek.getFloatValue(text(figures, amount));
  const shown = former >= 10_000 ? `${Vek.getFloatValue(former / 10_000)}万元` : `${former}元`;
  return `${name}${text(figures, amount) && shown},${text(figures, field)}${text(figures, rate)}`;
}

function valueOf(figures: ServerRecord, field: string): Markup | string {
  if (field in changes) return Vek.getVal(figures, field, '1') === undefined ? '' : describeChange(figures, field);
  const value = text(figures, field);
  return amounts.has(field) && Vek.isNumber(value) ? inTenThousands(Vek.getFloatValue(value), '元') : value;
}

export function drawSection({ title, heads, rows }: Section, figures: ServerRecord): Markup {
  const value = (field: string) => html`<span field="${field}">${valueOf(figures, field)}</span>`;
  const line = (look: string, [first, ...others]: unknown[]) =>
    html`<div class="common-list-item ${look}">
      <div class="common-list-item-col left-col">${first}</div>
      ${others.map((cell) => html`<div class="common-list-item-col">${cell}</div>`)}
    </div>`;
  const cell = ([name, field]: Row) =>
    html`<div class="${field! in changes && 'worded'}"><div class="figure-name">${name}</div><div class="figure">${value(field!)}</div></div>`;
  return html`${title && html`<div class="report-section">${title}</div>`}${
    heads
      ? [line('heads', heads), ...rows.map(([name, ...fields]) => line('', [name, ...fields.map(value)]))]
      : html`<div class="figures">${rows.map(cell)}</div>`
  }`;
}

export const headingText = (title: string): string => `\r\n${title}\r\n`;
export const lineText = (cells: string[]): string => `${cells.map((cell) => `${cell} `).join('')}\r\n`;

/** The text of a section with the figures that the page shows. */
export const sectionText = ({ title, heads, rows }: Section): string =>
  [
    title ? headingText(title) : '',
    heads ? lineText(heads) : '',
    ...rows.map(([name, ...fields]) => lineText([name, ...fields.map((field) => $(`[field="${field}"]`).text())])),
  ].join('');
