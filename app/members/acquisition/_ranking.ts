// Ranks clerks by what a scheme has brought them: a podium for the first three, and the list. Needs _ranking.css. The page has
// the elements `podium` and `ranking`, and in `ranking` a `list`.
import { $, html, type Markup, type RequestResult, type ServerRecord, VekApi } from 'core';
import { draw, type Loaded, money, number, request, rowsOf, text } from 'kit';
import markup from './_ranking.html';

$(document.body).append(markup);

/** The heads of the columns with their fields, for each kind of ranking. */
export type Columns = Record<string, Record<string, string>>;

const places = ['', 'first', 'second', 'third'];

const figureOf = (clerk: ServerRecord, field: string): string =>
  field === 'saleSums' ? money(text(clerk, field)) : text(clerk, field) || '0';

/** Asks for a page of clerks. The answer has the user's own place beside the rows; the first page begins with it. */
export async function askClerks(service: string, params: ServerRecord): Promise<RequestResult> {
  const result = await request(service, params);
  if (!result.success) return result;
  const summary = VekApi.getVal(result.data, 'summary', '1');
  const own: ServerRecord | undefined = VekApi.isJSONNull(summary) ? undefined : summary;
  const rows = rowsOf(result.data);
  const first = own && params.pageIndex === 1 && rows.length ? [{ ...own, isOwn: true }] : [];
  return { ...result, data: { ...result.data, own, clerks: [...first, ...rows] } };
}

const cellsOf = (texts: string[]): Markup => html`${texts.map((one) => html`<div class="common-list-item-col">${one}</div>`)}`;

/** True after the user has chosen something else: the list is empty, and what stood above its rows must go too. */
export const isNewChoice = (): boolean => $('.ranking .list').is(':empty');

/** Draws the heads of the columns. Only the first page of rows needs this. */
export function drawHead(columns: Record<string, string>): void {
  if (isNewChoice()) $('.podium').empty();
  $('.ranking .common-list-header').html(
    html`<div class="common-list-item"><div class="common-list-item-col left-col">排名</div>${cellsOf(Object.keys(columns))}</div>`,
  );
}

export function describeClerk(clerk: ServerRecord, columns: Record<string, string>): ServerRecord {
  return {
    rankClass: places[number(clerk, 'rankId')] ?? '',
    rowClass: clerk.isOwn ? 'own' : '',
    mark: clerk.isOwn ? '自己' : text(clerk, 'note'),
    cells: cellsOf(Object.values(columns).map((field) => figureOf(clerk, field))),
  };
}

/** Draws the first three clerks, the best in the middle. In a store with fewer clerks only the first one is drawn. */
export function drawPodium({ rows, page }: Loaded<ServerRecord>): void {
  if (page > 1) return;
  const clerks = rows.filter(({ isOwn }) => !isOwn);
  const at = (rank: number) => clerks.find((clerk) => number(clerk, 'rankId') === rank) ?? { rankId: rank };
  const shown = clerks.length >= 3 ? [2, 1, 3] : clerks.length ? [1] : [];
  draw('.podium', 'place', shown.map(at), (clerk) => ({ rankClass: places[number(clerk, 'rankId')] }));
}
