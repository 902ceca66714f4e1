import { definePage } from 'core';
import { PopUp } from 'kit';

/** Says that a role is granted. */
export const page = definePage({
  ready: () => PopUp.open(page.onknowclick),
  onknowclick: () => PopUp.answer({}),
});
