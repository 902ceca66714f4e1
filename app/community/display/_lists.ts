// What the lists of display tasks have in common.
import { $, Dates, type ServerRecord } from 'core';
import { text } from 'kit';

export function slashed(date: unknown): string {
  const read = Dates.getDate(date);
  return read ? Dates.format(read, 'yyyy/MM/dd') : '';
}

/** "2024/05/01 - 2024/05/09" */
export const periodOf = (task: ServerRecord): string =>
  ['BEG_DATE', 'END_DATE'].map((name) => slashed(text(task, name))).join(' - ');

/** What is searched for stands in the box without the blanks around it. */
export function tidySearch(keyword?: string): void {
  const box = $<HTMLInputElement>('#searchKey');
  box.val((keyword || String(box.val())).trim());
  box[0]!.dispatchEvent(new Event('input', { bubbles: true }));
}
