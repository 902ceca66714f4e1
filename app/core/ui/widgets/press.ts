/** How far a finger may slip in a tap. */
export const slip = 16;

interface Course {
  move?(event: PointerEvent): void;
  end?(event: PointerEvent): void;
}

/** Follows a finger, or the mouse, from where it came down on the element until it lifts or the page scrolls. */
export function onPress(element: HTMLElement, begin: (start: PointerEvent) => Course): void {
  // Without this a mouse would take a picture out of the page.
  element.addEventListener('dragstart', (event) => event.preventDefault());
  element.addEventListener('pointerdown', (start) => {
    if (!start.isPrimary || start.button !== 0) return;
    const { move, end } = begin(start);
    const following = new AbortController();
    const on = (name: 'pointermove' | 'pointerup' | 'pointercancel', listener: (event: PointerEvent) => void) =>
      window.addEventListener(name, (event) => event.pointerId === start.pointerId && listener(event), following);
    const stop = (event: PointerEvent) => {
      following.abort();
      if (Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) >= slip) skipClick();
      end?.(event);
    };
    on('pointermove', (event) => move?.(event));
    on('pointerup', stop);
    on('pointercancel', stop);
  });
}

/** A mouse that moved still clicks what it started on. */
function skipClick(): void {
  const skipping = new AbortController();
  window.addEventListener('click', (event) => event.stopImmediatePropagation(), { capture: true, signal: skipping.signal });
  setTimeout(() => skipping.abort());
}
