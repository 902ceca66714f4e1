import { type ServerRecord, VekApiUI } from 'core';
import { PopUp, request } from 'kit';
import { answerOf } from '../_asking';
import { mode } from '../_mode';

/** Opens one of the pop-ups in which a member pays, and waits for its answer. */
export function askPopUp(page: string, params: ServerRecord): Promise<unknown> {
  const name = `shop_${page}`;
  return VekApiUI.ask({ url: `${mode.folder}/${page}`, name, eventName: answerOf(name), params });
}

let isBooking = false;
/** The pop-up is still there while it fades, but the settlement would not hear of a booking any more. */
let isGivenUp = false;
/** An answer was lost, so the bill may have changed. */
let isUnsure = false;

/** In such a pop-up: puts what the member pays on the bill. A success answers the settlement; a failure is shown. */
export async function book(
  service: string,
  params: object,
  failure: string,
  toAnswer: (data: unknown) => unknown,
): Promise<void> {
  if (isBooking || isGivenUp) return;
  isBooking = true;
  VekApiUI.loader.show();
  const { success, msg, data, unanswered } = await request(service, params);
  if (success) return PopUp.answer(toAnswer(data));
  isBooking = false;
  isUnsure ||= Boolean(unanswered);
  void VekApiUI.showToast(msg || failure, 2000);
}

/** Closes the pop-up. The settlement must not go on with a split that the server may no longer have. */
export function giveUp(): void {
  if (isBooking) return;
  isGivenUp = true;
  if (isUnsure) PopUp.answer(false);
  else PopUp.close();
}
