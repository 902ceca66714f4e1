// Tabs from the server above a list. The page needs `<div class="tabs"></div><div class="list"></div>`.
import { $, type RequestResult } from 'core';
import { failureBlock } from 'kit';
import type { Place } from './_places';

/** Loads sections or groups and shows them. If there are none, or after a failure, a message stands at `at`. */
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
  /** The id of the open tab; the default is the first tab. */
  chosen?: string;
  /** Called when the user has chosen another tab, before its list loads. */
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
