import { $, createRows, loadImageUrl, type ServerRecord, VekApiUI } from 'core';

/**
 * Fills an element with a template of the page, once for each record, and loads the pictures in it. A function that the
 * template names with `tap` gets the record. `fields` adds more fields for the template.
 */
export function draw<T extends ServerRecord>(
  at: string | Element | JQuery,
  template: string,
  records: T | T[] = {} as T,
  fields?: (record: T, index: number) => ServerRecord,
): JQuery {
  const rows = createRows(VekApiUI.getTemplateByID(template), [records].flat() as T[], fields);
  const place = $(at as HTMLElement)
    .removeClass('loading')
    .empty()
    .append(rows);
  if (rows.length) loadImageUrl(rows);
  return place;
}

/** Without its template the page would stay blank with no message. */
export function templateOf(id: string): string {
  const template = VekApiUI.getTemplateByID(id);
  if (!template) throw new Error(`The page has no template "${id}"`);
  return template;
}
