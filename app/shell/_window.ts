import { $, Vek } from 'core';

/** Adds space to the window's header and footer for the parts of the screen that its shape or the system's bars cover. */
export function leaveEdges(): void {
  const { top, bottom } = device.facts.safeArea();
  $('#header').css('paddingTop', top);
  document.body.style.setProperty('--safe-top', `${top}px`);
  $('#footer').css('paddingBottom', bottom);
}

/** The area between header and footer, for the window's frames. */
export function placeOfContent() {
  const { offsetLeft: x, offsetTop: y, offsetWidth: w, offsetHeight: h } = $('#content')[0];
  return { x, y, w, h };
}

/** Calls `call` whenever that area changes: with the keyboard, the screen, or the height of the header or footer. */
export const onContentResize = (call: () => void): void => new ResizeObserver(call).observe($('#content')[0]);

/** The text of a badge for a count. An empty badge doesn't show. */
export function badgeText(count: unknown): string {
  const num = Vek.getFloatValue(count);
  return num > 99 ? '99+' : num > 0 ? String(num) : '';
}
