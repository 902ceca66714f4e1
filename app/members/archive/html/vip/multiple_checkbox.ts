/*
 * Shows the given items as a checklist and answers with the values of the checked ones, in the
 * order shown.
 */
import { $, definePage, type ServerRecord } from 'core';
import { draw, PopUp, text } from 'kit';

const { data = [], checked = [], title = '' } = device.page.params;

/** Asks for any number of items, also for none. */
export const page = definePage({
  ready() {
    PopUp.open();
    $('.vek-comfirm-title').text(`请选择${title}`);
    // Codes are made strings first, because includes compares strictly and a number 3 would never
    // match '3'.
    draw('.sheet-body', 'option', data as ServerRecord[], (item) => ({
      state: checked.map(String).includes(text(item, 'value')) ? 'checked' : '',
    }));
  },

  toggle: (_: unknown, option: HTMLElement) => option.classList.toggle('checked'),

  doCheck() {
    // With nothing checked the answer is an empty array.
    const chosen = $('.choice.checked').toArray();
    PopUp.answer(chosen.map((option) => option.getAttribute('val')));
  },

  hide: PopUp.close,
});
