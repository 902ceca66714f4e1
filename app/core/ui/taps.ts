import $ from 'jquery';
import { registry } from '../runtime/page';
import { Vek } from '../runtime/Vek';

const doubleTapMilliseconds = 300;
const doubleTapPixels = 20;
let last: { element: Element; name: string; time: number; x: number; y: number } | undefined;

/**
 * Whether this tap is the second one of a double tap. The first may have moved the next row up under the finger, or had
 * the row drawn anew, so the second also counts when it meets another element of the same name.
 */
function isDoubleTap(element: Element, name: string, tap: MouseEvent): boolean {
  const { timeStamp: time, clientX: x, clientY: y } = tap;
  const first = last;
  last = { element, name, time, x, y };
  if (!first || time - first.time >= doubleTapMilliseconds) return false;
  const isNear = Math.hypot(x - first.x, y - first.y) < doubleTapPixels;
  return first.element === element || (tap.isTrusted && isNear && first.name === name);
}

/** The record that the nearest list row was drawn from. */
function recordOf(element: Element): unknown {
  for (let row: Element | null = element; row; row = row.parentElement) {
    const record = $.data(row, 'record');
    if (record !== undefined) return record;
  }
}

/** Calls the page's function that the nearest `tap` attribute names, with the record, the element and the event. */
function onTap(event: MouseEvent): void {
  const element = (event.target as Element).closest<HTMLElement>('[tap]');
  if (!element) return;
  const name = element.getAttribute('tap')!;
  // A second tap right after the first could open a second window or send a form twice.
  if (isDoubleTap(element, name, event) && !element.hasAttribute('repeat')) return;
  const handler = Vek.eval(name, element);
  if (typeof handler === 'function') handler.call(element, recordOf(element), element, event);
  else if (/^\w+$/.test(name) && !(name in registry)) reportError(new Error(`The page has no function "${name}" for this tap`));
}

/** The element under the finger. It changes its look at once, before the tap is complete. */
let pressed: Element | null = null;
/** Whether the user has touched the page yet. */
export let isTouched = false;
function press(event: Event): void {
  isTouched = true;
  pressed?.classList.remove('pressed');
  pressed = event.type === 'pointerdown' ? (event.target as Element).closest('[tap]') : null;
  pressed?.classList.add('pressed');
}

for (const name of ['pointerdown', 'pointerup', 'pointercancel']) document.addEventListener(name, press, { passive: true });
document.addEventListener('click', onTap);
