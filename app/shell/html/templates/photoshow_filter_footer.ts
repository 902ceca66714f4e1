/*
 * A tap flips the option's state, redraws the tick and then tells the content page, whereas
 * `selectAll` called alone only redraws.
 */
import { $, definePage } from 'core';
import { callContent } from './_content';

export const footer = definePage({
  onAllDepotsTap: (_record: unknown, option: HTMLElement) => footer.onTypeOpClick(!option.classList.contains('checked')),

  onTypeOpClick(isAll: boolean) {
    footer.selectAll(isAll);
    return callContent('doSelectAllDepot', isAll);
  },

  selectAll: (isAll: boolean) => void $('.foot-bar .tick').toggleClass('checked', isAll === true),

  sure: () => callContent('sure'),
});
