import { type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { PopUp, rowsOf, save, text } from 'kit';
import { answerOf } from '../_asking';
import { isPresale, mode } from '../_mode';

/** Opens one of the pop-ups in which a member pays, and waits for its answer. */
export function askPopUp(page: string, params: ServerRecord): Promise<unknown> {
  const name = `shop_${page}`;
  return VekApiUI.ask({ url: `${mode.folder}/${page}`, name, eventName: answerOf(name), params });
}

/** The pop-up is still there while it fades, but the settlement would not hear of a booking any more. */
let isGivenUp = false;
/** A booking has failed. One that went unanswered may still come about while the clerk looks at it. */
let hasFailed = false;

interface Booking {
  service: string;
  params: object;
  failed: string;
  /** Of the bill that the member pays a part of, as its header says. */
  billType: string;
  /** The pay type that then has this amount. */
  payType: string;
  amount: number;
}

/** In such a pop-up: puts what the member pays on the bill. That answers the settlement; a failure is shown. */
export async function book({ service, params, failed, billType, payType, amount }: Booking): Promise<void> {
  if (isGivenUp) return;
  const { bill_id, depot_id } = device.page.params;
  const v1 = { bill_id, depot_id, terminal_type: 1, bill_type: billType, bill_makeup: isPresale ? 2 : 0 };
  const isBooked = (row: ServerRecord) => text(row, 'PAY_TYPE') === payType && Number(text(row, 'SUMS')) === amount;
  const found = ({ data }: RequestResult) => rowsOf(data).some(isBooked);
  const lookUp = { service: `miraBillsCheckoutService.${mode.services.payTypes}`, params: { v1 }, found };
  hasFailed = !(await save({ service, params, failed, lookUp, repeatable: true, close: true }));
}

/** Closes the pop-up. The settlement must not go on with a split that the server may no longer have. */
export function giveUp(): void {
  isGivenUp = true;
  if (hasFailed) PopUp.answer(false);
  else PopUp.close();
}
