import { definePage } from 'core';
import { PopUp } from 'kit';

/** Says that the user has got the role. */
export const page = definePage({
  ready: () => PopUp.open(page.onknowclick),
  onknowclick: () => PopUp.answer({}),
});
