import { $ } from 'core';
import type { List } from 'kit';

/** What the list was last searched for. */
let searched = '';

/** Puts a text into the search box, as if it had been typed. */
function write(text: string): void {
  searched = text;
  $('#searchKey')
    .val(text)[0]
    ?.dispatchEvent(new Event('input', { bubbles: true }));
}

export const clearSearch = (): void => write('');

/** Asks for everything again: after a search from the beginning, else so that the person keeps her place. */
export function refreshAll(list?: Pick<List, 'reload' | 'refresh'>): void {
  const wasSearched = searched !== '';
  clearSearch();
  if (wasSearched) list?.reload();
  else list?.refresh();
}

/** Titles are searched as the box shows them: trimmed, and here in capitals. */
const searchAs =
  (shape: (typed: string) => string) =>
  (reload: () => void) =>
  (typed = String($('#searchKey').val() ?? '')): void => {
    write(shape(typed.trim()));
    reload();
  };

export const searchInCapitals = searchAs((typed) => typed.toUpperCase());
export const searchAsTyped = searchAs((typed) => typed);
