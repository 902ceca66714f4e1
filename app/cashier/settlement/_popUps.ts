import { type ServerRecord, VekApiUI } from 'core';
import { PopUp, save } from 'kit';
import { mode } from '../_mode';
import { answerOf } from '../_questions';

/** Opens one of the pop-ups in which a member pays, and waits for its answer. */
export function askPopUp(page: string, params: ServerRecord): Promise<unknown> {
  const name = `shop_${page}`;
  return VekApiUI.ask({ url: `${mode.folder}/${page}`, name, eventName: answerOf(name), params });
}

/** The clerk has closed the pop-up. While it fades she can still tap, but the settlement no longer hears of a booking. */
let isGivenUp = false;
/** Whether the last booking has failed. If only its answer was lost, the server may still have booked it. */
let hasFailed = false;

/** Puts what the member pays on the bill, and answers the settlement. A failure is shown. */
export async function book(booking: Parameters<typeof save>[0]): Promise<void> {
  if (!isGivenUp) hasFailed = !(await save({ repeatable: true, close: true, ...booking }));
}

/** Closes the pop-up. After a failed booking the settlement is told, because its split may be out of date. */
export function giveUp(): void {
  isGivenUp = true;
  if (hasFailed) PopUp.answer(false);
  else PopUp.close();
}
