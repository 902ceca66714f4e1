// Tabs that the server names, above one list. The page holds `<div class="tabs"></div><div class="list"></div>`.
import { $, type RequestResult } from 'core';
import { failureBlock } from 'kit';
import type { Place } from './_places';

/** Shows what the server names, or says at its place why there is nothing. */
export async function whenKnown(
  at: string,
  ask: () => Promise<RequestResult<Place[]>>,
  show: (places: Place[]) => unknown,
  empty?: string,
): Promise<void> {
  const place = $(at).empty().addClass('loading');
  const result = await ask();
  place.removeClass('loading');
  if (!result.success) failureBlock('nodata failed', result, () => whenKnown(at, ask, show, empty)).appendTo(place);
  else if (empty && !result.data.length) $('<div class="nodata">').text(empty).appendTo(place);
  else show(result.data);
}

interface Options {
  /** The tab to begin with; the first unless told otherwise. */
  chosen?: string;
  /** Called when another tab has been chosen, before its list loads. */
  onChoice?: () => void;
}

export function drawTabs(places: Place[], { chosen, onChoice }: Options = {}): void {
  $('.tabs').createVekTab({
    borderBottom: true,
    classes: 'tab-bottom2',
    tabs: places.map(({ id, name }) => ({ name, isActive: id === chosen, attr: { val: id } })),
    onTabSelected: onChoice,
  });
}
