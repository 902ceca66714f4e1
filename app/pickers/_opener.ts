import { VekApiUI } from 'core';
import { PopUp } from 'kit';

// How a picker answers the page that opened it: from a frame over that page, or from a window.

export const { open: openPopUp, close, leave, answer } = PopUp;

/** Sets the event's name for openers that don't give one: they listen to the one name that their picker has always had. */
export const answersAs = (name: string): void => void (device.page.params.eventName ??= name);

/** The page that gets the answer, if it isn't the one that opened the window. */
type Address = { wName?: string; fName?: string };

/** Sends an answer, and leaves the window open. Only the opener gets it, even if other pages listen to the same name. */
export function tellOpener(data: unknown, to?: Address): void {
  const { eventName, preWin, preFrame } = device.page.params;
  if (eventName) VekApiUI.sendEvent(eventName, data, to?.wName ?? preWin, to?.fName ?? preFrame);
}

let hasAnswered = false;

/** Answers and closes the window. A second tap while the window slides away answers nothing. */
export function answerWindow(data: unknown, to?: Address): void {
  if (hasAnswered) return;
  hasAnswered = true;
  tellOpener(data, to);
  device.windows.close();
}
