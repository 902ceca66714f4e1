import { PopUp, VekApiUI } from 'core';

// How a picker answers the page that opened it: from a frame over that page, or from a window.

export const { open: openPopUp, close, leave, answer } = PopUp;

/** Some openers listen to the one name that their picker has always had, and don't give it along. */
export const answersAs = (name: string): void => void (device.page.params.eventName ??= name);

/** Answers from a window that stays. Nobody else who listens to the same name is meant. */
export function tellOpener(data: unknown): void {
  const { eventName, preWin, preFrame } = device.page.params;
  if (eventName) VekApiUI.sendEvent(eventName, data, preWin, preFrame);
}

let hasAnswered = false;

/** Answers and closes the window. A second tap while that slides away answers nothing. */
export function answerWindow(data: unknown): void {
  if (hasAnswered) return;
  hasAnswered = true;
  tellOpener(data);
  device.windows.close();
}
