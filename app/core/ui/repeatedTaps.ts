import { startSteps } from '../runtime/start';
import { Vek } from '../runtime/Vek';
import { onWindowShow } from './windows';

// A user who taps again and again while the server is at work could hit something new once the answer comes: a question
// that opens, or the page below a window that closes. Such a tap is ignored.

const storeKey = 'impatientTap';
/** Two taps belong to one series if no more time and distance than this lies between them. */
const seriesMilliseconds = 2500;
const seriesPixels = 30;
/** A user needs this time to notice that something else is under her finger. */
const reactionMilliseconds = 500;

let shownAt = 0;
const noteShown = () => void (shownAt = Date.now());

/** Remembers a tap that has no effect because a request is still under way. */
export const noteImpatience = ({ screenX: x, screenY: y }: MouseEvent): void =>
  void Vek.storage(storeKey, JSON.stringify({ x, y, time: Date.now() }));

function goesOn({ screenX, screenY }: MouseEvent): boolean {
  const { x, y, time } = Vek.getJson(Vek.storage(storeKey));
  return Date.now() - time < seriesMilliseconds && Math.hypot(screenX - x, screenY - y) < seriesPixels;
}

function onTap(event: MouseEvent): void {
  if (!event.isTrusted) return;
  if ((event.target as Element).closest('[data-type="zy_toast_loading"]')) return noteImpatience(event);
  // A tap in another place, or after a pause, is deliberate and ends the series.
  if (!goesOn(event)) return void Vek.storage(storeKey, '');
  if (Math.abs(Date.now() - shownAt) > reactionMilliseconds) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  noteImpatience(event);
}

document.addEventListener('click', onTap, true);
startSteps.push(noteShown);
onWindowShow(noteShown);
