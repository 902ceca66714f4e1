import { $, Dates, definePage, VekApiUI } from 'core';
import { dayOf } from 'kit';

let month = new Date();

const showMonth = () => $('.month').text(Dates.format(month, 'yyyy年MM月'));

/** A month's rewards. There is no service for them, so the figures stand in the markup. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showMonth();
  },

  async chooseMonth() {
    const choice = await VekApiUI.showDateChoose({ type: 'year_mon', date: dayOf(month) });
    month = Dates.getDate(choice?.date) ?? month;
    showMonth();
  },
});
