// Clerks by what a scheme has brought them: a podium for the first three, and the list. With _ranking.css. The page has
// places `podium` and `ranking`, the latter with a `list`.
import { $, html, type Markup, type RequestResult, type ServerRecord, VekApi } from 'core';
import { draw, type Loaded, money, number, request, rowsOf, text } from 'kit';
import markup from './_ranking.html';

$(document.body).append(markup);

/** The heads of the columns with their fields, by the kind of ranking. */
export type Columns = Record<string, Record<string, string>>;

const places = ['', 'first', 'second', 'third'];

const figureOf = (clerk: ServerRecord, field: string): string =>
  field === 'saleSums' ? money(text(clerk, field)) : text(clerk, field) || '0';

/** Asks for a page of clerks. The first one begins with the person's own place, which the answer has beside the rows. */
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

/** Something else was chosen: what stood above the rows of the former choice goes with them. */
export const isNewChoice = (): boolean => $('.ranking .list').is(':empty');

/** For the first page: the columns of what is asked for. */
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

/** The first three, the best in the middle. A store with fewer clerks has only a first one. */
export function drawPodium({ rows, page }: Loaded<ServerRecord>): void {
  if (page > 1) return;
  const clerks = rows.filter(({ isOwn }) => !isOwn);
  const at = (rank: number) => clerks.find((clerk) => number(clerk, 'rankId') === rank) ?? { rankId: rank };
  const shown = clerks.length >= 3 ? [2, 1, 3] : clerks.length ? [1] : [];
  draw('.podium', 'place', shown.map(at), (clerk) => ({ rankClass: places[number(clerk, 'rankId')] }));
}
