// What the lists of display tasks have in common.
import { $ } from 'core';

/** Removes the blanks around the search text in the box. */
export function tidySearch(keyword?: string): void {
  const box = $<HTMLInputElement>('#searchKey');
  box.val((keyword || String(box.val())).trim());
  box[0]!.dispatchEvent(new Event('input', { bubbles: true }));
}
