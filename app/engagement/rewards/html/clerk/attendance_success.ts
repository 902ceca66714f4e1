import { $, definePage } from 'core';
import { PopUp } from 'kit';

/** Shows the gold that today's sign-in has earned. */
export const page = definePage({
  ready() {
    $('#gold').text(device.page.params.data ?? 0);
    PopUp.open(page.onknowclick);
  },

  onknowclick: () => PopUp.answer({}),
});
