import { $ } from 'core';
import type { List } from 'kit';

/** The text of the last search. */
let searched = '';

/** Puts a text into the search box, as if the user had typed it. */
function write(text: string): void {
  searched = text;
  $('#searchKey')
    .val(text)[0]
    ?.dispatchEvent(new Event('input', { bubbles: true }));
}

export const clearSearch = (): void => write('');

/** Loads everything anew. After a search the list begins at the top; otherwise it keeps its position. */
export function refreshAll(list?: Pick<List, 'reload' | 'refresh'>): void {
  const wasSearched = searched !== '';
  clearSearch();
  if (wasSearched) list?.reload();
  else list?.refresh();
}

/** Makes a search function: it trims the text, changes it with `shape`, and writes it back into the box. */
const searchAs =
  (shape: (typed: string) => string) =>
  (reload: () => void) =>
  (typed = String($('#searchKey').val() ?? '')): void => {
    write(shape(typed.trim()));
    reload();
  };

export const searchInCapitals = searchAs((typed) => typed.toUpperCase());
export const searchAsTyped = searchAs((typed) => typed);
