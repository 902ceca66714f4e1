// Clerks by what a scheme has brought them: a podium for the first three, and the list. With _ranking.css. The page has
// places `podium` and `ranking`, the latter with a `list`.
import { $, html, type Markup, type RequestResult, type ServerRecord, VekApi } from 'core';
import { draw, type Loaded, money, number, rowsOf, text } from 'kit';
import markup from './_ranking.html';

$(document.body).append(markup);

/** The heads of the columns with their fields, by the kind of ranking. */
export type Columns = Record<string, Record<string, string>>;

const places = ['', 'first', 'second', 'third'];

const figureOf = (clerk: ServerRecord, field: string): string =>
  field === 'saleSums' ? money(text(clerk, field)) : text(clerk, field) || '0';

/** The person's own place, which the answer has beside the rows. */
export const ownOf = ({ data }: RequestResult): ServerRecord | undefined => {
  const own = VekApi.getVal(data, 'summary', '1');
  return VekApi.isJSONNull(own) ? undefined : own;
};

/** The rows of a page; the first one begins with the person's own. */
export function rowsWithOwn(result: RequestResult, page: number): ServerRecord[] {
  const own = ownOf(result);
  return [...(own && page === 1 && rowsOf(result.data).length ? [{ ...own, isOwn: true }] : []), ...rowsOf(result.data)];
}

const cellsOf = (texts: string[]): Markup => html`${texts.map((one) => html`<div class="common-list-item-col">${one}</div>`)}`;

export const drawHead = (columns: Record<string, string>): JQuery =>
  $('.ranking .common-list-header').html(
    html`<div class="common-list-item"><div class="common-list-item-col left-col">排名</div>${cellsOf(Object.keys(columns))}</div>`,
  );

export function describeClerk(clerk: ServerRecord, columns: Record<string, string>): ServerRecord {
  return {
    rankClass: places[number(clerk, 'rankId')] ?? '',
    rowClass: clerk.isOwn ? 'own' : '',
    mark: clerk.isOwn ? '自己' : '',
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
