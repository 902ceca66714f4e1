import { $, Brel, getVekGrideHtml, VekApi, VekApiUI, type GridItem, type ServerRecord } from 'core';
import { text } from 'kit';
import { onCommonVipOpClick } from './shared/actions';

/** Fills a grid with what can be done for a member. A tap runs the page's `onVipOpClick`. */
export const drawOptions = (grid: JQuery, items: GridItem[]): JQuery =>
  grid.html(getVekGrideHtml({ col: 5, items, tap: 'onVipOpClick' }));

/** Notes on the grid which member it is for. `concern` is "0" while the user follows that member. */
export const aimOptions = (grid: JQuery, member: ServerRecord, concern: string): JQuery =>
  grid.data('record', member).attr({ vip_id: text(member, 'vip_id'), concern });

/** Tiles for what can be done for the member of a row. */
export const tilesFor = (member: ServerRecord, row: JQuery, items: GridItem[]): JQuery =>
  aimOptions(drawOptions($('<div class="vek-grid col5">'), items), member, row.attr('concern')!);

/** Shows or hides what can be done for a member, below the row whose button was tapped. Only one row at a time shows it. */
export async function toggleOptions(
  member: ServerRecord,
  button: HTMLElement,
  getTiles: (row: JQuery) => Promise<JQuery> | JQuery,
): Promise<void> {
  const row = $(button).closest('.row');
  const isOpen = row.next().is('.options');
  $('.list .options').remove();
  if (isOpen) return;
  const panel = $('<div class="options loading">').data('record', member).insertAfter(row);
  const tiles = await getTiles(row);
  const { top, bottom } = row[0]!.getBoundingClientRect();
  panel.removeClass('loading').append(tiles);
  // If the user has scrolled on meanwhile, the page stays where it is.
  if (bottom > 0 && top < innerHeight) panel[0]!.scrollIntoView({ block: 'nearest' });
}

/** Does what the tapped tile says. When the user starts or stops following the member, all pages are told. */
export const runOption = (member: ServerRecord, tile: HTMLElement): void => runOptionThen(member, tile);

/** Like `runOption`, and calls `done` when the operation reports back. */
export function runOptionThen(member: ServerRecord, tile: HTMLElement, done?: () => void): void {
  const is_vip_concern = $(tile).closest('.vek-grid').attr('concern');
  void onCommonVipOpClick(tile.getAttribute('type')!, { ...member, is_vip_concern }, (code, concern) => {
    if (code === 'concern') VekApiUI.sendEvent('onVipConcern', { vip_id: text(member, 'vip_id'), concern });
    done?.();
  });
}

/** Shows in this page whether the member is followed now. */
const showConcern = (vip_id: string, concern: string): JQuery =>
  $('[vip_id]')
    .filter((_, element) => element.getAttribute('vip_id') === vip_id)
    .attr('concern', concern);

/** Makes the member's clerk follow her, or stop following her, even when a colleague taps. */
async function vipConcern(member: ServerRecord, tile: HTMLElement): Promise<void> {
  const [vip_id, clerk] = [text(member, 'vip_id'), text(member, 'clerk_id')];
  const concern = await Brel.user.vipConcern(vip_id, $(tile).closest('.vek-grid').attr('concern'), clerk);
  if (concern === undefined) return;
  // Other pages show whom the user follows, not whom a colleague follows.
  if (clerk && clerk !== String(VekApi.getLoginUser().USERID)) showConcern(vip_id, concern);
  else VekApiUI.sendEvent('onVipConcern', { vip_id, concern });
}

/** Like `runOption`, but the member is followed for her clerk, not for the user. */
export function runOptionForClerk(member: ServerRecord, tile: HTMLElement): void {
  if (tile.getAttribute('type') === 'concern') void vipConcern(member, tile);
  else runOption(member, tile);
}

VekApiUI.addEventCallback('onVipConcern', ({ vip_id, concern }) => showConcern(vip_id, concern));
