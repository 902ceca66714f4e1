/*
 * Turns one text into checked chips plus a remainder, and back again. What the page was opened
 * with is split at the separator when it becomes ready; confirming joins the checked chips and the
 * typed words with the same separator, so an answer can be handed in again later.
 */
import { $, definePage, html } from 'core';
import { draw, PopUp } from 'kit';

const groups = {
  色调: ['暖色调', '冷色调', '中性色调'],
  肤色: ['浅肤色', '自然肤色', '深肤色'],
  对比: ['高对比', '中对比', '低对比'],
  季型: ['春季型', '夏季型', '秋季型', '冬季型'],
};
const separator = '；';

/** Puts a text together from one choice of each group and what the clerk has typed besides. */
export const page = definePage({
  ready() {
    PopUp.open();
    draw(
      '.groups',
      'group',
      Object.entries(groups).map(([name, options]) => ({
        name,
        options: html`${options.map((option) => html`<div class="vek-op" tap="onVekOpClick" val="${option}">${option}</div>`)}`,
      })),
    );
    page.show(String(device.page.params.val ?? ''));
  },

  show(written: string) {
    const parts = written.split(separator).map((part) => part.replace(/[\r\n]/g, ''));
    // The filter also checks the chips as it goes. A part equal to a chip's val checks it and
    // clears its siblings, so the last part of a group wins; '暖色调；abc' checks one chip and leaves
    // 'abc' for the input.
    const others = parts.filter((part) => {
      const option = $('.vek-op').filter((_, one) => one.getAttribute('val') === part);
      option.addClass('checked').siblings().removeClass('checked');
      return part && !option.length;
    });
    $('.ipt').val(others.join(separator));
  },

  onSure() {
    const chosen = $('.vek-op.checked')
      .toArray()
      .map((option) => option.getAttribute('val'));
    PopUp.answer([...chosen, String($('.ipt').val()).trim()].filter(Boolean).join(separator));
  },

  close: PopUp.close,
});
