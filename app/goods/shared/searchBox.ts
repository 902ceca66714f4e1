import { $, openScanner } from 'core';
import { covered } from 'kit';

export const searchBox = () => $<HTMLInputElement>('.input-con .ipt');

/** Takes the given text, or else that in the box, and trims it. The box then shows the result. */
export function takeSearchText(given?: string, { inCapitals = false } = {}): string {
  const trimmed = String(given ?? searchBox().val()).trim();
  const taken = inCapitals ? trimmed.toUpperCase() : trimmed;
  searchBox().val(taken).trigger('input');
  return taken;
}

/**
 * Reads a code by the camera, to search for it. The page is covered until the goods are known: what is chosen or typed before
 * would be lost.
 */
export const scanCode = (search: (code: string) => unknown): void => void covered(openScanner(search));
