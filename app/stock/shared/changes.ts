// The changes of a stock bill. Each goes to the server the moment it is made, but not before the last one has ended: the
// server adds up the bill anew each time. A page uses
//
//     send         for a small change, as a quantity, while the person goes on
//     sendPiece    for one scanned piece
//     changeLines  to delete a line, or to change many at once
//     whenSaved    for what can't be taken back, as a submit: it first waits for all that was changed
//     read         to ask for what the bill holds
//     finish       as its `onKeyBackCall`: a window that closes waits for all that was changed
//
// `track`, `inTurn` and `giveUp` are for what has to ask something before it can send, as the fields of quantities do, and
// `sendText` for fields whose text stays when it can't be saved.
import { $, VekApiUI } from 'core';
import { covered, queue, request, save } from 'kit';

export type Params = Record<string, unknown>;

export interface Change extends Omit<Parameters<typeof save>[0], 'quiet' | 'repeatable' | 'unsure'> {
  /**
   * Reads the lines anew when the server may have made the change all the same, for the bill goes out as the server has it.
   * Lists in which somebody has typed don't do so by themselves.
   */
  readAnew?: () => unknown;
}

const changes = queue();
/** What the person has done and the server doesn't know yet. */
const open = new Set<Promise<unknown>>();
/** How many changes have failed. */
let failures = 0;
/** Fields whose text could not be saved. It still stands there, so it goes out once more before the bill does. */
const unsaved = new Set<HTMLElement>();
let isBusy = false;

/** Tells that a change could not even be sent. Nothing that waits for all changes runs then, as after a refusal. */
export function giveUp(reason: string): undefined {
  failures++;
  void VekApiUI.showToast(reason);
}

/** Has all that waits for the bill's changes wait for this as well. It must not wait for them in turn. */
export function track<T>(work: Promise<T>): Promise<T> {
  const end: Promise<unknown> = work.catch(() => {}).then(() => open.delete(end));
  open.add(end);
  return work;
}

/** The text of a field is being saved, which starts each time that the field is left with something new in it. */
export function sendText(field: HTMLElement, saving: Promise<boolean>): void {
  void track(saving.then((isSaved) => void (isSaved ? unsaved.delete(field) : unsaved.add(field))));
}

async function settled(): Promise<void> {
  while (open.size) await Promise.all(open);
}

/** Runs this when all earlier changes have ended. It must not `send`, for that waits in turn. */
export const inTurn = <T>(act: () => Promise<T>): Promise<T> => track(changes.run(act));

const put = (change: Parameters<typeof save>[0]): Promise<boolean> =>
  inTurn(async () => {
    const isSaved = Boolean(await save({ ...change, quiet: true, repeatable: true }));
    if (!isSaved) failures++;
    return isSaved;
  });

/** The same for `save`, whose lines are read anew after silence. */
export const orReadAnew = ({ readAnew, ...change }: Change) => ({
  ...change,
  unsure(words: string) {
    readAnew?.();
    void VekApiUI.showToast(words);
  },
});

/** False after a failure, which has been told. */
export const send = (change: Change): Promise<boolean> => put(orReadAnew(change));

/** True also when the piece may have counted: who scans it again for want of an answer counts it twice. */
export async function sendPiece(piece: Change): Promise<boolean> {
  let isUnsure = false;
  const isDone = await put({
    ...piece,
    unsure() {
      isUnsure = true;
      void VekApiUI.showToast('没有收到答复，请核对数量');
    },
  });
  return isDone || isUnsure;
}

/**
 * Runs this when the server has all changes of the page. Nothing runs when one of them fails, which has been told: the
 * person should first see what the bill now holds. A call while another is under way counts as a second tap.
 */
export async function whenSaved<T>(act: () => Promise<T>): Promise<T | undefined> {
  if (isBusy) return undefined;
  isBusy = true;
  try {
    return (await allSaved()) ? await inTurn(act) : undefined;
  } finally {
    isBusy = false;
  }
}

/** The lines are read anew when the server may have made the change, and when it has, unless `saved` shows that. */
export async function changeLines(change: Change & { readAnew: () => unknown }, saved = change.readAnew): Promise<void> {
  if (await whenSaved(() => save({ ...orReadAnew(change), repeatable: true }))) saved();
}

/**
 * The answer holds all changes, also those that are made meanwhile: who sees the former number again would add the same
 * piece once more. Several such questions go out side by side.
 */
export async function read(service: string, params: Params) {
  for (;;) {
    await settled();
    const last = changes.ended();
    const result = await request(service, params);
    if (!open.size && changes.ended() === last) return result;
  }
}

/** Sends the texts once more that could not be saved: in lines that are drawn anew they would be gone. */
export function sendUnsaved(): void {
  for (const field of unsaved) {
    unsaved.delete(field);
    $(field).trigger('focusout');
  }
}

/** Whoever waits for several changes on a dead line has waited long enough when the first of them has failed. */
async function settledSince(failed: number): Promise<boolean> {
  const firstFailure = async () => {
    while (open.size && failures === failed) await Promise.race(open);
    // What is still on its way would keep the overlay up, over the button of a sheet that closes it.
    VekApiUI.loader.giveWay();
  };
  if (open.size) await covered(firstFailure());
  return failures === failed;
}

/** False when something could not be saved, which has been told. The person sees that she has to wait. */
async function allSaved(): Promise<boolean> {
  const before = failures;
  if (!(await settledSince(before))) return false;
  sendUnsaved();
  return settledSince(before);
}

/** Milliseconds. When no answer has come for so long, the line is dead. */
const patience = 5000;

/** Waits for all that is on its way, as long as answers come. */
async function settledOrDead(): Promise<void> {
  const silence = () => new Promise<void>((resolve) => setTimeout(resolve, patience));
  while (open.size && (await Promise.race([...open, silence()])));
}

/** The last try to leave has failed, and the person hasn't touched the page since. */
let hasStayed = false;
// Where a tap in the page itself is the try, `finish` has begun by then.
$(document).on('click input', () => void (hasStayed = false));

/**
 * What is being typed still reaches the server too. False when something could not be saved: the window stays, until the
 * person goes back once more.
 */
export async function finish(): Promise<boolean> {
  (document.activeElement as HTMLElement | null)?.blur();
  if (hasStayed) {
    sendUnsaved();
    if (open.size) await covered(settledOrDead());
    return true;
  }
  const isSaved = await allSaved();
  hasStayed = !isSaved;
  return isSaved;
}
