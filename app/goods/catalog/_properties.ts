import { html, type Markup, type ServerRecord } from 'core';
import { text } from 'kit';

/** The fields that tell what a style is, with their labels. */
export const basics = {
  brand_name: '品牌',
  style_year: '年份',
  style_month: '季节',
  style_subclass: '小类',
  style_sex: '性别',
  style_origin: '产地',
};
export const making = { mianliao: '面料', style_technology: '工艺', style_washing: '洗护' };

/** Values stand as they were sent: "0012" is a code, not twelve. */
export function facts(labels: Record<string, string>, style: ServerRecord): Markup {
  const rows = Object.entries(labels).map(([field, label]) => {
    const value = text(style, field).replace(/\r\n|[\r↵]/g, '\n');
    return html`<div class="fact" name="${field}"><span>${label}</span><b>${value}</b></div>`;
  });
  return html`${rows}`;
}
