import { $, definePage, VekApiUI } from 'core';
import { answer, close, leave, openPopUp } from '../../_opener';

/** Asks whether the chosen styles are to be featured, for the day or the month, or no longer. */
export const page = definePage({
  ready: () => openPopUp(),
  close,
  leave,
  async choose(_record: unknown, entry: HTMLElement) {
    $(entry).addClass('checked').siblings().removeClass('checked');
    const html = $(entry)
      .text()
      .replace(/^(设置为)?(.*)$/, '确定要将所选商品$1<b class="text-accent">$2</b>?');
    if (await VekApiUI.confirmPop({ html })) answer(entry.getAttribute('val'));
  },
});
