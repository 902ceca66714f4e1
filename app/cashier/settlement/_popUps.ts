import { type ServerRecord, VekApiUI } from 'core';
import { PopUp, save } from 'kit';
import { answerOf } from '../_asking';
import { mode } from '../_mode';

/** Opens one of the pop-ups in which a member pays, and waits for its answer. */
export function askPopUp(page: string, params: ServerRecord): Promise<unknown> {
  const name = `shop_${page}`;
  return VekApiUI.ask({ url: `${mode.folder}/${page}`, name, eventName: answerOf(name), params });
}

/** The pop-up is still there while it fades, but the settlement would not hear of a booking any more. */
let isGivenUp = false;
/** A booking has failed. One that went unanswered may still come about while the clerk looks at it. */
let hasFailed = false;

/** In such a pop-up: puts what the member pays on the bill. That answers the settlement; a failure is shown. */
export async function book(booking: Parameters<typeof save>[0]): Promise<void> {
  if (!isGivenUp) hasFailed = !(await save({ repeatable: true, close: true, ...booking }));
}

/** Closes the pop-up. The settlement must not go on with a split that the server may no longer have. */
export function giveUp(): void {
  isGivenUp = true;
  if (hasFailed) PopUp.answer(false);
  else PopUp.close();
}
