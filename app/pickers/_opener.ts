import { VekApiUI } from 'core';
import { PopUp } from 'kit';

// How a picker answers the page that opened it: from a frame over that page, or from a window.

export const { open: openPopUp, close, leave, answer } = PopUp;

/** Some openers listen to the one name that their picker has always had, and don't give it along. */
export const answersAs = (name: string): void => void (device.page.params.eventName ??= name);

/** The page that an answer is for, where that isn't the one that opened the window. */
type Address = { wName?: string; fName?: string };

/** Answers from a window that stays. Nobody else who listens to the same name is meant. */
export function tellOpener(data: unknown, to?: Address): void {
  const { eventName, preWin, preFrame } = device.page.params;
  if (eventName) VekApiUI.sendEvent(eventName, data, to?.wName ?? preWin, to?.fName ?? preFrame);
}

let hasAnswered = false;

/** Answers and closes the window. A second tap while that slides away answers nothing. */
export function answerWindow(data: unknown, to?: Address): void {
  if (hasAnswered) return;
  hasAnswered = true;
  tellOpener(data, to);
  device.windows.close();
}
