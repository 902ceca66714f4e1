import { startSteps } from '../runtime/start';
import { Vek } from '../runtime/Vek';
import { onWindowShow } from './windows';

// A user who taps again and again while the server is at work could hit something new once the answer comes: a question
// that opens, or the page below a window that closes. Such a tap is ignored.

const storeKey = 'impatientTap';
/** Milliseconds between two taps, at most, for them to count as one series. */
const series = 2500;
/** Milliseconds that a user needs to notice that something else is under her finger. */
const reaction = 500;
/** Pixels between two taps, at most, for them to count as one series. */
const near = 30;

let shownAt = 0;
const noteShown = () => void (shownAt = Date.now());

/** Remembers a tap that has no effect because a request is still under way. */
export const noteImpatience = ({ screenX: x, screenY: y }: MouseEvent): void =>
  void Vek.storage(storeKey, JSON.stringify({ x, y, time: Date.now() }));

function goesOn({ screenX, screenY }: MouseEvent): boolean {
  const { x, y, time } = Vek.getJson(Vek.storage(storeKey));
  return Date.now() - time < series && Math.hypot(screenX - x, screenY - y) < near;
}

function onTap(event: MouseEvent): void {
  if (!event.isTrusted) return;
  if ((event.target as Element).closest('[data-type="zy_toast_loading"]')) return noteImpatience(event);
  // A tap in another place, or after a pause, is deliberate and ends the series.
  if (!goesOn(event)) return void Vek.storage(storeKey, '');
  if (Math.abs(Date.now() - shownAt) > reaction) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  noteImpatience(event);
}

document.addEventListener('click', onTap, true);
startSteps.push(noteShown);
onWindowShow(noteShown);
