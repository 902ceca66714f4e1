import { $ } from 'core';

/** After this time a touch counts as holding, and no longer as a tap. */
const holdMilliseconds = 500;
/** The finger may move by less than this meanwhile. */
const slipPixels = 16;

/** Calls `act` with an element that the user holds, even if the element was added later. Letting go doesn't count as a tap. */
export function onHold(selector: string, act: (element: HTMLElement) => unknown): void {
  let timer = 0;
  let isHeld = false;
  let start = { x: 0, y: 0 };
  const end = () => clearTimeout(timer);

  document.addEventListener('pointerdown', ({ target, clientX: x, clientY: y }) => {
    end();
    isHeld = false;
    start = { x, y };
    const [element] = $(target as HTMLElement).closest(selector);
    if (!element) return;
    timer = window.setTimeout(() => {
      isHeld = true;
      act(element);
    }, holdMilliseconds);
  });
  document.addEventListener('pointermove', ({ clientX, clientY }) => {
    if (Math.hypot(clientX - start.x, clientY - start.y) >= slipPixels) end();
  });
  for (const name of ['pointerup', 'pointercancel']) document.addEventListener(name, end);
  const skip = (event: Event) => isHeld && event.stopImmediatePropagation();
  window.addEventListener('click', skip, { capture: true });
}
