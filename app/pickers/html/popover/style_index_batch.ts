import { $, definePage, html, VekApiUI } from 'core';
import { answer, close, leave, openPopUp } from '../../_opener';

/** Asks whether the chosen styles are to be featured, for the day or the month, or no longer. */
export const page = definePage({
  ready: () => openPopUp(),
  close,
  leave,
  async choose(_record: unknown, entry: HTMLElement) {
    $(entry).addClass('checked').siblings().removeClass('checked');
    const [, verb, state] = /^(设置为)?(.*)$/.exec($(entry).text())!;
    if (await VekApiUI.confirmPop({ html: html`确定要将所选商品${verb}<b>${state}</b>?` })) answer(entry.getAttribute('val'));
  },
});
