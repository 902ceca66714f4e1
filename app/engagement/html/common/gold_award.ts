import { $, definePage } from 'core';
import { PopUp } from 'kit';

/** Shows how much gold the user has earned. */
export const page = definePage({
  ready() {
    $('.award-text').text(device.page.params.data ?? '');
    PopUp.open(page.close);
  },

  close: () => PopUp.answer({}),
});
