// Members' figures by card type: the slices of a pie, for `drawRing`, and the list that explains the pie's colours. Needs
// cardTypes.css.
import { $, html, type Markup, type ServerRecord } from 'core';
import { draw, number, sliceColors, text } from 'kit';
import type { Point } from '../detail/_chartKinds';
import markup from './cardTypes.html';

$(document.body).append(markup);

/** The server may have given the card type a colour of its own. */
function colorOf(row: ServerRecord, at: number): string {
  const own = text(row, 'mark_color');
  return CSS.supports('color', own) ? own : sliceColors[at % sliceColors.length]!;
}

/** `field` has the figure that the slices show. Each slice has the colour of the mark in its row. */
export const slicesOf = (rows: ServerRecord[], field: string): Point[] =>
  rows.map((row, at) => ({
    label: text(row, 'viptype_name'),
    value: number(row, field),
    itemStyle: { color: colorOf(row, at) },
  }));

export interface CardTypeList {
  /** The heads of the columns beside the one with the card's name. */
  heads: string[];
  rows: ServerRecord[];
  /** The totals, which stand below the rows. */
  total: ServerRecord;
  /** What a row shows in these columns. */
  cells(row: ServerRecord): (string | Markup)[];
  /** Whether a tap on a row runs the page's `onCommonListItemClick`. */
  opens: boolean;
}

const columns = (texts: (string | Markup)[]) => html`${texts.map((one) => html`<div class="common-list-item-col">${one}</div>`)}`;

/** Draws the list. If there are no rows it stays empty, because the pie above says so. */
export function drawCardTypes(at: string | JQuery, { heads, rows, total, cells, opens }: CardTypeList): void {
  if (!rows.length) return void $(at as string).empty();
  const place = $(at as string).html(html`<div class="common-list-con card-types"><div class="common-list fix-list">
    <div class="common-list-header"><div class="common-list-item">
      <div class="common-list-item-col left-col">卡类型</div>${columns(heads)}<i class="row-go"></i>
    </div></div>
    <div class="card-type-rows"></div>
  </div></div>`);
  const body = place.find('.card-type-rows');
  draw(body, 'cardType', [...rows, { ...total, viptype_name: '合计' }], (row, index) => ({
    cells: columns(cells(row)),
    rowClass: index === rows.length ? 'total' : '',
  }));
  body.find('.card-mark').css('background', (index) => (index === rows.length ? 'none' : colorOf(rows[index]!, index)));
  if (!opens) body.children().removeAttr('tap role tabindex');
}
