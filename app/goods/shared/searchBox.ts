import { $, openScanner } from 'core';
import { covered } from 'kit';

export const searchBox = () => $<HTMLInputElement>('.input-con .ipt');

/** Takes the given text, or else the box's, without blanks around it. The box then shows what was taken. */
export function takeSearchText(given?: string, { inCapitals = false } = {}): string {
  const trimmed = String(given ?? searchBox().val()).trim();
  const taken = inCapitals ? trimmed.toUpperCase() : trimmed;
  searchBox().val(taken).trigger('input');
  return taken;
}

/** Reads a code by the camera, to search for it. What is chosen or typed before the goods are known would be lost. */
export const scanCode = (search: (code: string) => unknown): void => void covered(openScanner(search));
