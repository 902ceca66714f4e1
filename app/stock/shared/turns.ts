// Every change of a stock bill goes to the server the moment it is made. They go one after the other: the server adds up
// the bill anew each time, and `save` of the kit would take two at once for a double tap.
import { VekApiUI } from 'core';
import { request } from 'kit';

export type Params = Record<string, unknown>;

let last: Promise<unknown> = Promise.resolve();

/** Runs this when all earlier changes of the page have been answered. */
export function inTurn<T>(act: () => Promise<T>): Promise<T> {
  const turn = last.then(act);
  last = turn.catch(() => {});
  return turn;
}

/**
 * Sends a small change, such as a quantity, in its turn and without the overlay, so that the person can go on tapping.
 * False after a failure, which has been told. `unanswered` is called when the server may have made the change all the
 * same: what the page shows is then to be loaded anew, for the bill goes out as the server has it.
 */
export function send(service: string, params: Params, failed: string, unanswered?: () => unknown): Promise<boolean> {
  return inTurn(async () => {
    const result = await request(service, params);
    if (!result.success) void VekApiUI.showToast(result.msg || failed);
    if (result.unanswered) unanswered?.();
    return result.success;
  });
}

/**
 * Sends one scanned piece in its turn. True also when it may have counted: who scans it again for want of an answer counts
 * it twice, so the page loads its lines anew and the person looks.
 */
export async function sendPiece(service: string, params: Params, failed: string): Promise<boolean> {
  let isUnsure = false;
  const isDone = await send(service, params, failed, () => (isUnsure = true));
  return isDone || isUnsure;
}
