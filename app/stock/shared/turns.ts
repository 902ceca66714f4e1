// Every change of a stock bill goes to the server the moment it is made. They go one after the other: the server adds up
// the bill anew each time.
import { VekApiUI } from 'core';
import { covered, type LookUp, request, save } from 'kit';

export type Params = Record<string, unknown>;

let last: Promise<unknown> = Promise.resolve();
/** What the person has done and the server doesn't know yet. */
const open = new Set<Promise<unknown>>();
/** How many changes have failed. */
let failures = 0;
/** How many turns have ended. */
let ended = 0;

/** Tells that a change could not even be sent. Nothing that waits for all changes runs then, as after a refusal. */
export function giveUp(reason: string): undefined {
  failures++;
  void VekApiUI.showToast(reason);
}

/** Has `settled` wait for this as well: work that will send something, but has to ask or to wait before it can. */
export function track<T>(work: Promise<T>): Promise<T> {
  const end: Promise<unknown> = work.catch(() => {}).then(() => open.delete(end));
  open.add(end);
  return work;
}

/** Waits until the server has all that was changed. Whatever `track` or a turn waits for must not wait for this. */
export async function settled(): Promise<void> {
  while (open.size) await Promise.all(open);
}

/** The person sees that what she has asked for has to wait, and changes nothing more meanwhile. */
const inSight = <T>(work: Promise<T>): Promise<T> => (open.size ? covered(work) : work);

function queue<T>(act: () => Promise<T>): Promise<T> {
  const turn = last.then(act).finally(() => ended++);
  last = turn.catch(() => {});
  return track(turn);
}

/** Runs this when the server has all earlier changes of the page: a bill goes out, or away, as the person sees it. */
export function inTurn<T>(act: () => Promise<T>): Promise<T> {
  const earlier = inSight(Promise.all(open));
  // Open from now on: it would be lost with a page that closes as soon as those before it have ended.
  return track(earlier.then(() => queue(act)));
}

/**
 * The same for what can't be taken back, as when a bill goes out. Nothing runs when one of those changes fails, which has
 * been told: the person should first see what the bill now holds.
 */
export async function whenSaved<T>(act: () => Promise<T>): Promise<T | undefined> {
  const before = failures;
  await inSight(settled());
  return failures === before ? queue(act) : undefined;
}

/**
 * Asks for what a bill holds, with all changes in it, also those that are made meanwhile: who sees the former number again
 * would add the same piece once more. Several such questions go out side by side.
 */
export async function read(service: string, params: Params) {
  for (;;) {
    await settled();
    const before = ended;
    const result = await request(service, params);
    if (!open.size && ended === before) return result;
  }
}

/**
 * What is being typed, and all that waits, still reaches the server. For a page that is about to close: it stays after false,
 * when something could not be saved, which has been told.
 */
export async function finish(): Promise<boolean> {
  const before = failures;
  (document.activeElement as HTMLElement | null)?.blur();
  await inSight(settled());
  return failures === before;
}

const put = (options: Parameters<typeof save>[0]): Promise<boolean> =>
  queue(async () => {
    const isSaved = Boolean(await save({ ...options, quiet: true }));
    if (!isSaved) failures++;
    return isSaved;
  });

/**
 * Sends a small change, such as a quantity, in its turn and without the overlay, so that the person can go on tapping.
 * False after a failure, which has been told. `unanswered` is called when the server may have made the change all the
 * same: lists in which somebody has typed are then to be loaded anew too, for the bill goes out as the server has it.
 */
export const send = (
  service: string,
  params: Params,
  failed: string,
  unanswered?: () => unknown,
  lookUp?: LookUp,
): Promise<boolean> => put({ service, params, failed, unanswered, lookUp, repeatable: true });

let pieces = 0;

/**
 * Sends one scanned piece in its turn. True also when it may have counted: who scans it again for want of an answer counts
 * it twice, so the page loads its lines anew and the person looks.
 */
export async function sendPiece(service: string, params: Params, failed: string): Promise<boolean> {
  let isUnsure = false;
  const isDone = await put({
    // The next piece of the same goods is another one, though it is sent alike.
    params: { params, nth: ++pieces },
    service: (piece) => request(service, piece.params),
    failed,
    unsure() {
      isUnsure = true;
      void VekApiUI.showToast('没有收到答复，请核对数量');
    },
  });
  return isDone || isUnsure;
}
