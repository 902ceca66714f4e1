// Text in a search box counts only once the user searches for it. Until then a list that loads its next page, or
// another tab, goes on with the text of the last search.
import { registry } from 'core';

export const searchBoxes = '.input-con .ipt:not([onvekinput])';

/** The boxes whose text has changed since the last search, with the new text and the text of that search. */
const drafts = new Map<Element, { typed: string; searched: string }>();

/** Pages may trim the typed text or write it in capitals; it is still the same text. */
const isSame = (one: string, other: string) => one.trim().toUpperCase() === other.trim().toUpperCase();

/**
 * The text that counts for a search box. A text that the page itself has put there, as from a scan, counts at once; so
 * does an empty box.
 */
export function searchedIn(box?: HTMLInputElement): string {
  const { value = '' } = box ?? {};
  const draft = box && drafts.get(box);
  return draft && value && isSame(value, draft.typed) ? draft.searched : value;
}

/** Whether a list on the page reads the search text. Text that was typed before that counts without a search. */
let isHeeded = false;

/** Before the first letter changes the box, its text is still that of the last search. */
document.addEventListener(
  'beforeinput',
  ({ target }) => {
    const box = target as HTMLInputElement;
    if (!isHeeded || !box.matches(searchBoxes)) return;
    const draft = drafts.get(box);
    if (!draft || !isSame(box.value, draft.typed)) drafts.set(box, { typed: box.value, searched: box.value });
  },
  true,
);
document.addEventListener(
  'input',
  ({ target, isTrusted }) => {
    const draft = drafts.get(target as HTMLInputElement);
    if (draft && isTrusted) draft.typed = (target as HTMLInputElement).value;
  },
  true,
);

const heeded = new WeakSet<object>();

/**
 * Makes every call of the page's `doSearch` search for the box's current text. The page must have defined `doSearch`
 * before its first list; otherwise `search` takes its place.
 */
export function heedSearches(search: () => void): void {
  isHeeded = true;
  const own: (...args: unknown[]) => unknown = registry.doSearch ?? search;
  if (heeded.has(own)) return;
  registry.doSearch = function (this: unknown, ...args: unknown[]) {
    drafts.clear();
    return own.apply(this, args);
  };
  heeded.add(registry.doSearch);
}
