import { $, createMonth, Dates, definePage, Vek } from 'core';
import { leave, openPopUp } from '../../_opener';

const { date } = device.page.params;
const month = createMonth($('.month'));

/** A calendar with a clock. */
export const page = definePage({
  ready() {
    openPopUp();
    void month.show(Dates.getDate(date ?? Vek.getQueryString('date')) ?? new Date());
    page.tick();
    setInterval(page.tick, 1000);
  },

  leave,

  tick() {
    const now = new Date();
    $('.clock > b').text(Dates.format(now, 'HH:mm:ss'));
    $('.clock > span').text(Dates.format(now, 'yyyy-MM-dd EEE'));
  },

  toToday() {
    void month.show(new Date());
  },
});
