import { $, Dates, definePage, getParameter, html } from 'core';
import { createMonth } from 'kit';
import { leave, openPopUp } from '../../_opener';

const month = createMonth($('.month'), { keepsDate: true });

/** A calendar with a clock. */
export const page = definePage({
  ready() {
    openPopUp();
    void month.show(Dates.getDate(getParameter('date')) ?? new Date());
    // Days of the months before and after can be marked too.
    $('.month').on('click', '.day.disabled', ({ currentTarget }) =>
      $(currentTarget).addClass('active').siblings().removeClass('active'),
    );
    page.tick();
    setInterval(page.tick, 1000);
  },

  leave,

  tick() {
    const now = new Date();
    const [hours, minutes, seconds] = Dates.format(now, 'HH:mm:ss').split(':');
    $('.clock > b')
      .toggleClass('blink')
      .html(html`${hours}<i>:</i>${minutes}<i>:</i>${seconds}`);
    $('.clock > span').text(Dates.format(now, 'yyyy-MM-dd EEE'));
  },

  toToday() {
    void month.show(new Date());
  },
});
