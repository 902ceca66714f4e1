/*
 * Shows at which hours and on which days a promotion runs. The settings are loaded first and
 * decide whether the calendar is needed at all. From then on the calendar leads: each month it
 * reports is loaded by `setDays` into `runDays`, and a second drawing marks those days.
 */
import { $, Dates, definePage, html, VekApiUI } from 'core';
import { createMonth, failureBlock, latest, type Month, number, recordOf, request, text } from 'kit';
import { itemKey, ofItem, showSettings } from '../../_item';

const checked = (isOn: boolean) => (isOn ? 'checked' : '');

let month: Month | undefined;
let runDays: string[] = [];

/**
 * A reply that a newer request has overtaken comes back empty, and `setDays` drops it. So quick
 * paging can't put an older month's days in place.
 */
const readDays = latest((date: Date) => request(ofItem('B8ZY'), { ...itemKey(), setdate: Dates.format(date, 'yyyy-MM-dd') }));

/** When a promotion runs: the hours of the day, and the days of the month. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showSettings(
      (settings) => {
        const [hours, days] = [number(settings, 'SET_RUNTIME') !== 0, number(settings, 'SET_RUNDATE') !== 0];
        return { hours: checked(hours), allDay: checked(!hours), days: checked(days), everyDay: checked(!days) };
      },
      (settings) => page.showDays(number(settings, 'SET_RUNDATE') !== 0),
    );
  },

  showDays(areNamed: boolean) {
    $('.days').toggleClass('dn', !areNamed);
    if (!areNamed) return;
    month ??= createMonth($('.month'), {
      keepsDate: true,
      // Marks a day only if its text equals an entry of `SETDATE`, so both need the same date
      // format.
      note: (day) => (runDays.includes(day) ? html`<span class="day-note">巡</span>` : ''),
      onMonth: page.setDays,
    });
    void month.show(new Date());
  },

  async setDays(date: Date) {
    $('.days > .nodata').remove();
    const result = await readDays(date);
    if (!result) return;
    if (!result.success) return void failureBlock('nodata failed', result, () => page.setDays(date)).appendTo('.days');
    $('.days > .nodata').remove();
    runDays = text(recordOf(result.data), 'SETDATE').split(',');
    // Notes are made while the cells are drawn, so new days show only after another drawing.
    month!.draw();
  },
});
