// The day when the page last looked at the date. Phones lie on the counter overnight with a page open.
import { Dates, datesOf, VekApiUI } from 'core';
import { today } from '../days';

let noted = new Date();

/** Moves a period with a name, as "this week", to the new day. Days that the user has chosen herself stay. */
function movePeriod(before: Date): void {
  const { _d_chooseDateType: type = '', _d_begdate: start, _d_enddate: end } = VekApiUI;
  const [was, is] = [datesOf(type, true, before), datesOf(type, true)];
  if (!was.start || was.start !== start) return;
  if (was.end === end) Object.assign(VekApiUI, { _d_begdate: is.start, _d_enddate: is.end });
  // The period ended with the former day, so it now ends with today.
  else if (end === Dates.format(before, 'yyyy-MM-dd')) Object.assign(VekApiUI, { _d_begdate: is.start, _d_enddate: today() });
}

/** Whether another day has begun since the last call. If so, the functions that were passed to `onNewDay` are called. */
export function noteDay(): boolean {
  const before = noted;
  noted = new Date();
  if (Dates.isCurDay(before, noted)) return false;
  movePeriod(before);
  document.dispatchEvent(new CustomEvent('newday', { detail: before }));
  return true;
}

/**
 * Calls `act` when the page shows again on another day than before, with the former day. Lists and records load anew by
 * themselves a moment later, so they already use what `act` has chosen.
 */
export const onNewDay = (act: (before: Date) => unknown): void =>
  document.addEventListener('newday', (event) => void act((event as CustomEvent<Date>).detail));

VekApiUI.onWindowShow(noteDay);
// Only for the window in front. Those below it check the day when they show again.
device.events.on('resume', () => device.windows.names().at(-1) === device.page.window && noteDay());
