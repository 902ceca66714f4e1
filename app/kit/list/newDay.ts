// Phones lie on the counter over night with a page open.
import { Dates, datesOf, VekApiUI } from 'core';
import { today } from '../days';

let noted = new Date();

/** A period with a name has other days now; days that the person has chosen stay. */
function movePeriod(before: Date): void {
  const { _d_chooseDateType: type = '', _d_begdate: start, _d_enddate: end } = VekApiUI;
  const [was, is] = [datesOf(type, true, before), datesOf(type, true)];
  if (!was.start || was.start !== start) return;
  if (was.end === end) Object.assign(VekApiUI, { _d_begdate: is.start, _d_enddate: is.end });
  // The period that ends with today.
  else if (end === Dates.format(before, 'yyyy-MM-dd')) Object.assign(VekApiUI, { _d_begdate: is.start, _d_enddate: today() });
}

/** Whether another day has begun since the page last looked. Those that `onNewDay` has entered are told. */
export function noteDay(): boolean {
  const before = noted;
  noted = new Date();
  if (Dates.isCurDay(before, noted)) return false;
  movePeriod(before);
  document.dispatchEvent(new CustomEvent('newday', { detail: before }));
  return true;
}

/**
 * Called when the page comes back on another day than it was left, with the former. Lists and records start anew by themselves, a moment
 * later: what is chosen here holds for them.
 */
export const onNewDay = (act: (before: Date) => unknown): void =>
  document.addEventListener('newday', (event) => void act((event as CustomEvent<Date>).detail));

VekApiUI.onWindowShow(noteDay);
// A page below others looks when it shows again.
device.events.on('resume', () => device.windows.names().at(-1) === device.page.window && noteDay());
