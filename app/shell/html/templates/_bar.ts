import { $ } from 'core';

/** Shows the footer's bar, with this text on its main button. */
export function showBar(text?: string): void {
  $('.foot-bar').removeClass('dn').children('.primary').text(typeof text === 'string' && text ? text : '确定');
}

export const hideBar = (): void => void $('.foot-bar').addClass('dn');
