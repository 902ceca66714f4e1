import { startSteps } from '../runtime/start';
import { Vek } from '../runtime/Vek';
import { onWindowShow } from './windows';

// Who taps again and again while the server is at work hits something else once the answer comes: a question that opens, or
// what lay below a window that closes.

const storeKey = 'impatientTap';
/** Milliseconds. */
const series = 2500;
/** Nobody sees sooner what has changed under her finger. */
const reaction = 500;
/** Pixels. */
const near = 30;

let shownAt = 0;
const noteShown = () => void (shownAt = Date.now());

/** For taps that come to nothing, as there is something under way. */
export const noteImpatience = ({ screenX: x, screenY: y }: MouseEvent): void =>
  void Vek.storage(storeKey, JSON.stringify({ x, y, time: Date.now() }));

function goesOn({ screenX, screenY }: MouseEvent): boolean {
  const { x, y, time } = Vek.getJson(Vek.storage(storeKey));
  return Date.now() - time < series && Math.hypot(screenX - x, screenY - y) < near;
}

function onTap(event: MouseEvent): void {
  if (!event.isTrusted) return;
  if ((event.target as Element).closest('[data-type="zy_toast_loading"]')) return noteImpatience(event);
  // A tap elsewhere was meant, and ends the series.
  if (!goesOn(event)) return void Vek.storage(storeKey, '');
  if (Math.abs(Date.now() - shownAt) > reaction) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  noteImpatience(event);
}

document.addEventListener('click', onTap, true);
startSteps.push(noteShown);
onWindowShow(noteShown);
