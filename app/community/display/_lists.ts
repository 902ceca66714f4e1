// What the lists of display tasks have in common.
import { $ } from 'core';

/** What is searched for stands in the box without the blanks around it. */
export function tidySearch(keyword?: string): void {
  const box = $<HTMLInputElement>('#searchKey');
  box.val((keyword || String(box.val())).trim());
  box[0]!.dispatchEvent(new Event('input', { bubbles: true }));
}
