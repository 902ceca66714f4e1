// What stands in a search box counts from the moment that it is searched for. A list that asks for its next page, or anew for
// another tab, goes on with the text before it.
import { registry } from 'core';

export const searchBoxes = '.input-con .ipt:not([onvekinput])';

/** Boxes with text that wasn't searched for yet, and the text that was. */
const drafts = new Map<Element, { typed: string; searched: string }>();

/** Pages tidy up what was typed. */
const isSame = (one: string, other: string) => one.trim().toUpperCase() === other.trim().toUpperCase();

/** A text that the page itself has put there, as from a scan, is searched for; so is none, which an empty box promises. */
export function searchedIn(box?: HTMLInputElement): string {
  const { value = '' } = box ?? {};
  const draft = box && drafts.get(box);
  return draft && value && isSame(value, draft.typed) ? draft.searched : value;
}

/** A list that begins only with the first search takes what was typed until then. */
let isHeeded = false;

/** Before the first letter the box still holds what was searched for. */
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

/** The page's `doSearch`, which is there before its first list, searches for what the box holds, whoever calls it. Pages without one get `search`. */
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
