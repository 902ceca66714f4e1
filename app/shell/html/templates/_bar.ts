import { $ } from 'core';

/** Shows the footer's bar. The first of the arguments that is a text becomes the label of the main button. */
export function showBar(...texts: unknown[]): void {
  const text = texts.find((one): one is string => typeof one === 'string' && !!one);
  $('.foot-bar')
    .removeClass('dn')
    .children('.primary')
    .text(text ?? '确定');
}

export const hideBar = (): void => void $('.foot-bar').addClass('dn');
