import { $ } from 'core';

/** Shows in the search box what is searched for: without blanks around it, and in capitals where codes are looked for. */
export function showSearched(typed?: string, inCapitals = false): void {
  const box = $('.input-con .ipt');
  const text = String(typed ?? box.val()).trim();
  box.val(inCapitals ? text.toUpperCase() : text);
  // The icons beside the box react to this event.
  box[0]!.dispatchEvent(new Event('input', { bubbles: true }));
}
