/** How far a finger may slip in a tap. */
export const slip = 16;

interface Course {
  move?(event: PointerEvent): void;
  end?(event: PointerEvent): void;
}

/**
 * Follows a finger, or the mouse, from where it came down on the element until it lifts or the page scrolls. A press for
 * which `begin` answers nothing is left alone.
 */
export function onPress(element: HTMLElement, begin: (start: PointerEvent) => Course | undefined, signal?: AbortSignal): void {
  element.addEventListener(
    'pointerdown',
    (start) => {
      const course = start.isPrimary && start.button === 0 && begin(start);
      if (!course) return;
      const following = new AbortController();
      signal?.addEventListener('abort', () => following.abort(), { signal: following.signal });
      const on = (name: 'pointermove' | 'pointerup' | 'pointercancel', listener: (event: PointerEvent) => void) =>
        window.addEventListener(name, (event) => event.pointerId === start.pointerId && listener(event), following);
      const stop = (event: PointerEvent) => {
        following.abort();
        const hasMoved = Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) >= slip;
        if (hasMoved && event.type === 'pointerup') skipClick();
        course.end?.(event);
      };
      on('pointermove', (event) => course.move?.(event));
      on('pointerup', stop);
      on('pointercancel', stop);
      // A mouse would mark the texts on its way, or take a picture out of the page.
      for (const name of ['selectstart', 'dragstart'])
        window.addEventListener(name, (event) => event.preventDefault(), following);
    },
    { signal },
  );
}

/** A mouse that moved still clicks what it started on. */
function skipClick(): void {
  const skipping = new AbortController();
  // The page's own clicks pass: a swipe may well choose the next tab by one.
  const skip = (event: Event) => event.isTrusted && event.stopImmediatePropagation();
  window.addEventListener('click', skip, { capture: true, signal: skipping.signal });
  setTimeout(() => skipping.abort());
}

const dragged = new WeakSet<Element>();

/** Lets the mouse pull what a finger scrolls: these areas show no scroll bar to take hold of. */
export function scrollByMouse(area: HTMLElement, side: 'scrollLeft' | 'scrollTop' = 'scrollLeft'): void {
  if (dragged.has(area)) return;
  dragged.add(area);
  const axis = side === 'scrollLeft' ? 'clientX' : 'clientY';
  onPress(area, (start) => {
    if (start.pointerType !== 'mouse' || (start.target as Element).matches('input, textarea')) return undefined;
    const from = area[side];
    return { move: (event) => void (area[side] = from + start[axis] - event[axis]) };
  });
}
