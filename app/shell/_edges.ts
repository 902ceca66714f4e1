import { $ } from 'core';

/** The window's bars leave free what the screen's shape and the system's bars cover. */
export function leaveEdges(): void {
  const { top, bottom } = device.facts.safeArea();
  $('#header').css('paddingTop', top);
  $('#footer').css('paddingBottom', bottom);
}
