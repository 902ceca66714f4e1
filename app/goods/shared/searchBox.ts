import { $ } from 'core';

export const searchBox = () => $<HTMLInputElement>('.input-con .ipt');

/** Takes the given text, or else the box's, without blanks around it. The box then shows what was taken. */
export function takeSearchText(given?: string, { inCapitals = false } = {}): string {
  const trimmed = String(given ?? searchBox().val()).trim();
  const taken = inCapitals ? trimmed.toUpperCase() : trimmed;
  searchBox().val(taken).trigger('input');
  return taken;
}
