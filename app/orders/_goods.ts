import { html, type Markup, type ServerRecord } from 'core';
import { money, number, text } from 'kit';

export const yuan = (record: unknown, name: string): string => money(number(record, name));

/** The first part of a row of goods: picture, name, colour and size, and below them what the page adds. */
export const goodsOf = (line: ServerRecord, more?: Markup): Markup => html`
  <div class="row-pic"><img isload="0" loadsrc="${text(line, 'clothing_img', 'stycolver_img')}" img_type="style" type="1" alt=""></div>
  <div class="row-main">
    <div class="row-title">${text(line, 'style_name', 'clothing_id')}</div>
    <div class="row-line wrap">${['style_id', 'color_name', 'size_name'].map((name) => html`<span>${text(line, name)}</span>`)}</div>
    ${more}
  </div>`;

/** The last part of a row of goods: the line's amount and its number of pieces. */
export const sumsOf = (line: ServerRecord, amount = 'ordersub_ssum', pieces = 'ordersub_nums'): Markup =>
  html`<div class="row-side"><b class="figure">${yuan(line, amount)}</b><div class="row-note">×${number(line, pieces)}</div></div>`;

export const goodsRow = (line: ServerRecord, more?: Markup): Markup =>
  html`<div class="row top">${goodsOf(line, more)}${sumsOf(line)}</div>`;
