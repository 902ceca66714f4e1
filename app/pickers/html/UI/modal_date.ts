import { definePage } from 'core';
import { answer, openPopUp } from '../../_opener';

/** Dates of a reward. Nothing can be chosen yet; the opener is told when the pop-up was closed. */
export const page = definePage({
  ready() {
    openPopUp(page.close);
  },
  close() {
    answer(undefined);
  },
});
