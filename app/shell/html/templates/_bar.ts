import { $ } from 'core';

/** Shows the footer's bar, with the first of these that is a text on its main button. */
export function showBar(...texts: unknown[]): void {
  const text = texts.find((one): one is string => typeof one === 'string' && !!one);
  $('.foot-bar')
    .removeClass('dn')
    .children('.primary')
    .text(text ?? '确定');
}

export const hideBar = (): void => void $('.foot-bar').addClass('dn');
