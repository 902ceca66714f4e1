import { VekApiUI } from 'core';

let hasAnswered = false;

/** Answers the page that opened this window, and closes it. A second tap while the window slides away answers nothing. */
export function answerWindow(data: unknown): void {
  if (hasAnswered) return;
  hasAnswered = true;
  VekApiUI.answer(data);
  device.windows.close();
}
