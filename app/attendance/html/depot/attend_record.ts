/*
 * Shows a store's attendance for a month as a calendar, with the people of the chosen day below
 * it. The calendar takes its days from getDepotMonthAttend and hands the chosen one to
 * onDayItemClick, which draws the day's counts, then a block per person, then the shifts and
 * specials inside those blocks. Taps on the drawn rows lead on to a clerk's month, an application
 * or a special record.
 */
import { $, definePage, onSlideIcoClick, type ServerRecord, VekApiUI } from 'core';
import { draw, number, recordOf } from 'kit';
import { createCalendar } from '../../_calendar';
import { countsText } from '../../_counts';
import { firstDate } from '../../_days';
import { openClerkMonth, openSpecial } from '../../_openers';
import { rowsIn } from '../../_services';
import { type ClockRow, drawShifts, drawSpecials, legend, openApplication } from '../../_shiftRows';
import { getDepotMonthAttend, marksOf, type StoreDay } from './_storeMonth';

/**
 * The defaults let this run for a day without any record: people is then empty, so isUnknown is
 * false and no person block is filled.
 */
function onDayItemClick({ summary, people = [] }: StoreDay = {}): void {
  // If there are people but no figures, the figures could not be loaded. They are then shown as "-", not as 0.
  const isUnknown = !summary && people.some(({ shifts }) => shifts.length);
  const counts = ['clerkPlanCount', 'clerkSignCount', 'signCount'].map((name) => [name, isUnknown ? '-' : number(summary, name)]);
  draw('.day-counts', 'day-counts', Object.fromEntries(counts));
  const blocks = draw('.people', 'person', people, (person) => ({ counts: countsText(person) })).children();
  // The index alone joins a person to a block, so the blocks must stay in the order of people.
  people.forEach((person, at) => {
    drawShifts($(blocks[at]).find('.shifts'), person);
    drawSpecials($(blocks[at]).find('.specials'), rowsIn(person, 'specialSignedEntity'));
  });
}

const calendar = createCalendar({ getSignDatas: getDepotMonthAttend, marksOf, legend, onDayItemClick });

/** The month of the user's store: who worked and who clocked on each day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.setDepotData(recordOf(device.page.params.depot_info));
    void calendar.setDays(firstDate());
  },

  setDepotData: (store: ServerRecord | undefined): void => void draw('.store', 'store', store ?? []),
  showAttendUsers: (_record: unknown, head: HTMLElement) => onSlideIcoClick(head),
  openClerk: (person: ServerRecord) => openClerkMonth(person, { date: calendar.chosenDay() }),
  onClockClick: (row: ClockRow) => openApplication(row),
  onKqItemClick: (special: ServerRecord) => openSpecial(special),
});
