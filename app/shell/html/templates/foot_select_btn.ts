/*
 * Runs a footer with a tick for "all", a count and a main button. Tick and count follow the
 * content page, whichever side made the change.
 */
import { $, definePage, Vek } from 'core';
import { isOff } from '../../_params';
import { callContent } from './_content';

const { params } = device.page;

export const footer = definePage({
  onFootCommit: () => callContent(params.footerEventName || 'onFootCommitBtn'),

  async onSelectAllTap(_record: unknown, option: HTMLElement) {
    // toggle returns the new state, which the content page answers with its count.
    const isAll = option.classList.toggle('checked');
    footer.onChangeAllCount(await callContent('onFooterSelectAll', isAll));
  },

  /** Called by the content page with whether all items are selected, and how many. */
  onSlectAll(isAll: boolean, count: number) {
    $('.foot-bar .tick').toggleClass('checked', !isOff(isAll));
    footer.onChangeAllCount(count);
  },

  onChangeAllCount(count: number) {
    // Without a number in the answer, the old count stays.
    if (Vek.isNumber(count)) $('.foot-count').text(Vek.getFloatValue(count));
  },
});
