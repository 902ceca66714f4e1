import { html, type Markup, type ServerRecord, Vek } from 'core';
import { number } from 'kit';

type Write = (record: ServerRecord, field: string) => Markup;

/** From ten thousand on a number is written like "1.23万". */
export const scaled: Write = (record, field) => {
  const { value, unit } = Vek.getFormatNumber(number(record, field));
  return html`${value}${unit && html`<span class="unit">${unit}</span>`}`;
};

export const rounded: Write = (record, field) => html`${number(record, field)}`;

export const percent: Write = (record, field) => html`${number(record, field)}<span class="unit">%</span>`;

/** How far something lies above or below the average. */
export const comparison: Write = (record, field) => {
  const value = number(record, field);
  const direction = value > 0 ? 'trend up' : value < 0 ? 'trend down' : '';
  return html`<span class="${direction}">${value > 0 ? `+${value}` : value}<span class="unit">%</span></span>`;
};

/** A name with its value, the field of the value, and how it is written. */
export type Figure = [name: string, field: string, write: Write];

export const drawFigures = (figures: Figure[], record: ServerRecord): Markup =>
  html`${figures.map(
    ([name, field, write]) =>
      html`<div><div class="figure-name">${name}</div><div class="figure" field="${field}">${write(record, field)}</div></div>`,
  )}`;
