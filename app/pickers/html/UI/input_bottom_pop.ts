import { $, definePage, VekApiUI } from 'core';
import { clear, fill } from '../../_fields';
import { answer, close, leave, openPopUp } from '../../_popup';

const { btnText, inputText } = device.page.params;

/** A line for a text, above the keyboard. */
export const page = definePage({
  ready() {
    openPopUp();
    $('.btn').text(btnText || '发送');
    const [field] = $<HTMLInputElement>('.ipt');
    fill(field, inputText ?? '');
    VekApiUI.focusInput(field);
    $('form').on('submit', () => {
      page.send();
      return false;
    });
  },

  leave,
  clear,

  send() {
    const text = $('.ipt').val();
    if (text) answer(text);
    else close();
  },
});
