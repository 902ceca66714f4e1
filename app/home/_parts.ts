import { $, createRows, loadImageUrl, type ServerRecord } from 'core';
import markup from './_parts.html';

const partOf = (name: string) => $(`[part="${name}"]`);

/** The names of the parts on this page, from top to bottom. */
export const partNames = (): string[] =>
  $('[part]')
    .toArray()
    .map((part) => part.getAttribute('part')!);

/** Fills the parts that the page leaves empty with the markup that all pages share. */
export function fillParts(): void {
  const shared = $('<div>').html(markup).children();
  for (const part of $('[part]:empty').toArray()) {
    $(part).append(shared.filter(`[part="${part.getAttribute('part')}"]`).contents());
  }
}

/** Draws a part anew with a row for each record. The default template is the part's own. */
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
