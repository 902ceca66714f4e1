import { $, definePage } from 'core';
import { PopUp } from 'kit';

/** Shows the gold for today's sign-in. */
export const page = definePage({
  ready() {
    $('#gold').text(device.page.params.data ?? 0);
    PopUp.open(page.onknowclick);
  },

  onknowclick: () => PopUp.answer({}),
});
