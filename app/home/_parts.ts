import { $, createRows, loadImageUrl, type ServerRecord } from 'core';
import markup from './_parts.html';

const partOf = (name: string) => $(`[part="${name}"]`);

/** The parts that this page shows, from top to bottom. */
export const partNames = (): string[] =>
  $('[part]')
    .toArray()
    .map((part) => part.getAttribute('part')!);

/** A part that the page leaves empty looks as it does everywhere else. */
export function fillParts(): void {
  const shared = $('<div>').html(markup).children();
  for (const part of $('[part]:empty').toArray()) {
    $(part).append(shared.filter(`[part="${part.getAttribute('part')}"]`).contents());
  }
}

/** Draws a part anew, once for each record, from its own template unless another is given. */
export function drawPart<T extends ServerRecord>(
  name: string,
  records: T[],
  fields?: (record: T) => ServerRecord,
  template = partOf(name).children('template').html(),
): void {
  const rows = createRows(template, records, fields);
  partOf(name).children(':not(template)').remove().end().prepend(rows);
  loadImageUrl(rows);
}
