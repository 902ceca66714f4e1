/*
 * Fills one column with days and one with times, marks the tapped entries with the class
 * `checked`, and on confirming reads the answer back from those marks and the note. The page holds
 * no other record of the choice. An index of 1 tells the opener of a confirmed choice, -1 of a
 * cancelled one.
 */
import { $, definePage, getTemplateHtml } from 'core';
import { pixels, restyle, shade } from '../../_look';
import { answer, answersAs, openPopUp } from '../../_opener';

const { textTitle, date, time } = device.page.params;
const { titleColor = '#fff', titleBgColor = '#363636', textSize = 16, opacity = '0.0' } = device.page.params;
answersAs('menu-select-input-callback');

/** Asks for a day and a time of those offered, and for a note. */
export const page = definePage({
  ready() {
    openPopUp(page.cancel);
    restyle({
      '.dialog-mask': { 'background-color': shade(opacity) },
      '.excomfirm-head, .excomfirm-head > .closebtn': { color: titleColor, 'background-color': titleBgColor },
      '.vek-comfirm-title, .vek-op, .ipt': { 'font-size': pixels(textSize) },
    });
    $('.excomfirm-head')
      .toggleClass('dn', !textTitle)
      .find('.vek-comfirm-title')
      .text(textTitle ?? '');
    for (const [name, entries] of Object.entries({ date, time })) {
      $(`.${name}`).html(getTemplateHtml('<div class="vek-op" tap="choose">${valueText}</div>', entries));
    }
  },

  // Only siblings lose their mark, so a day and a time can be checked together.
  choose(_record: unknown, entry: HTMLElement) {
    $(entry).addClass('checked').siblings().removeClass('checked');
  },

  confirm() {
    answer({ index: 1, value: $('.checked').text() + $('.ipt').val() });
  },

  cancel() {
    answer({ index: -1 });
  },
});
