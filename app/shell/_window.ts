import { $, Vek } from 'core';

/** The window's bars leave free what the screen's shape and the system's bars cover. */
export function leaveEdges(): void {
  const { top, bottom } = device.facts.safeArea();
  $('#header').css('paddingTop', top);
  $('#footer').css('paddingBottom', bottom);
}

/** Between header and footer, where the window's frames lie. */
export function placeOfContent() {
  const { offsetLeft: x, offsetTop: y, offsetWidth: w, offsetHeight: h } = $('#content')[0];
  return { x, y, w, h };
}

/** Called whenever that place changes: with the keyboard, the screen, or the height of a bar. */
export const onContentResize = (call: () => void): void => new ResizeObserver(call).observe($('#content')[0]);

/** What a badge reads for a count; an empty one does not show. */
export function badgeText(count: unknown): string {
  const num = Vek.getFloatValue(count);
  return num > 99 ? '99+' : num > 0 ? String(num) : '';
}
