/*
 * Offers one prefilled field, focused at once, and answers with its text.
 */
import { $, definePage, VekApiUI } from 'core';
import { fill, onSubmit } from '../../_fields';
import { answer, close, leave, openPopUp } from '../../_opener';

const { btnText, inputText } = device.page.params;

/** A line for a text, above the keyboard. */
export const page = definePage({
  ready() {
    openPopUp();
    $('.btn').text(btnText || '发送');
    const [field] = $<HTMLInputElement>('.ipt');
    fill(field, inputText ?? '');
    VekApiUI.focusInput(field);
    onSubmit(page.send);
  },

  leave,

  send() {
    // Blanks aren't trimmed, so a single space is answered too; only an empty field closes without
    // a text.
    const text = $('.ipt').val();
    if (text) answer(text);
    else close();
  },
});
