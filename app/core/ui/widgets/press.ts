/** A finger that moves less than this during a press has tapped. */
export const slipPixels = 16;

interface Course {
  move?(event: PointerEvent): void;
  end?(event: PointerEvent): void;
}

/**
 * Follows a finger or the mouse, from the press on the element until the release or until the page scrolls. If `begin`
 * returns nothing, the press is ignored.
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
        const hasMoved = Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) >= slipPixels;
        if (hasMoved && event.type === 'pointerup') skipClick();
        course.end?.(event);
      };
      on('pointermove', (event) => course.move?.(event));
      on('pointerup', stop);
      on('pointercancel', stop);
      // Otherwise moving the mouse would select texts or drag pictures.
      for (const name of ['selectstart', 'dragstart'])
        window.addEventListener(name, (event) => event.preventDefault(), following);
    },
    { signal },
  );
}

/** Ignores the click that the browser sends after the mouse has been moved, for the element where the movement began. */
function skipClick(): void {
  const skipping = new AbortController();
  // Clicks by the page's own scripts still count: a swipe may choose the next tab by such a click.
  const skip = (event: Event) => event.isTrusted && event.stopImmediatePropagation();
  window.addEventListener('click', skip, { capture: true, signal: skipping.signal });
  setTimeout(() => skipping.abort());
}

const dragged = new WeakSet<Element>();

/** Lets the user scroll an area by dragging it with the mouse, as with a finger, because these areas have no scroll bar. */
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
