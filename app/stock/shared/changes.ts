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
// `track`, `inTurn` and `giveUp` are for code that has to ask something before it can send, such as the quantity fields, and
// `sendText` is for fields whose text stays when it can't be saved.
import { $, VekApiUI } from 'core';
import { covered, queue, request, save, whileAlive } from 'kit';

export type Params = Record<string, unknown>;

export interface Change extends Omit<Parameters<typeof save>[0], 'quiet' | 'repeatable' | 'unsure'> {
  /**
   * Reads the lines anew when the server may have made the change although no answer came: the bill goes out as the server has
   * it. Lists in which somebody has typed don't do so by themselves.
   */
  readAnew?: () => unknown;
}

const changes = queue();
/** Changes for which the server's answer is still missing. */
const open = new Set<Promise<unknown>>();
/** How many changes have failed. */
let failures = 0;
/** Fields whose text could not be saved. The text still stands there, so it is sent once more before the bill goes out. */
const unsaved = new Set<HTMLElement>();
let isBusy = false;

/** Says why a change could not even be sent. It counts as failed, so nothing runs that waits for all changes. */
export function giveUp(reason: string): undefined {
  failures++;
  void VekApiUI.showToast(reason);
}

/**
 * Has everything that waits for the bill's changes wait for this work as well. The work must not wait for the changes in turn.
 */
export function track<T>(work: Promise<T>): Promise<T> {
  const end: Promise<unknown> = work.catch(() => {}).then(() => open.delete(end));
  open.add(end);
  return work;
}

/** Notes that the text of a field is being saved. If that fails, the text is sent once more later. */
export function sendText(field: HTMLElement, saving: Promise<boolean>): void {
  void track(saving.then((isSaved) => void (isSaved ? unsaved.delete(field) : unsaved.add(field))));
}

async function settled(): Promise<void> {
  while (open.size) await Promise.all(open);
}

/** Runs this when all earlier changes have ended. It must not call `send`, which would wait for this to end. */
export const inTurn = <T>(act: () => Promise<T>): Promise<T> => track(changes.run(act));

const put = (change: Parameters<typeof save>[0]): Promise<boolean> =>
  inTurn(async () => {
    const isSaved = Boolean(await save({ ...change, quiet: true, repeatable: true }));
    if (!isSaved) failures++;
    return isSaved;
  });

/** The same change for `save`: the lines are read anew when no answer came. */
export const orReadAnew = ({ readAnew, ...change }: Change) => ({
  ...change,
  unsure(words: string) {
    readAnew?.();
    void VekApiUI.showToast(words);
  },
});

/** Sends a change. False after a failure, which is shown. */
export const send = (change: Change): Promise<boolean> => put(orReadAnew(change));

/** Sends one scanned piece. True also when only the answer may be lost: scanned again, the piece would count twice. */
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
 * Runs this when the server has all changes of the page. If one of them fails, which is shown, nothing runs: the clerk should
 * first see what the bill now holds. A call while another is under way counts as a second tap.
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

/** Changes lines, and then reads them anew, unless `saved` shows the change otherwise. Also reads them when no answer came. */
export async function changeLines(change: Change & { readAnew: () => unknown }, saved = change.readAnew): Promise<void> {
  if (await whenSaved(() => save({ ...orReadAnew(change), repeatable: true }))) saved();
}

/**
 * Reads what the bill holds. The answer contains all changes, also those that are made meanwhile: a clerk who saw the former
 * number again would add the same piece once more. Several such requests go out side by side.
 */
export async function read(service: string, params: Params) {
  for (;;) {
    await settled();
    const last = changes.ended();
    const result = await request(service, params);
    if (!open.size && changes.ended() === last) return result;
  }
}

/** Sends the texts once more that could not be saved: they would be lost when their lines are drawn anew. */
export function sendUnsaved(): void {
  for (const field of unsaved) {
    unsaved.delete(field);
    $(field).trigger('focusout');
  }
}

/** Waits for all changes, but only until the first one fails: on a dead line the others would take too long. False then. */
async function settledSince(failed: number): Promise<boolean> {
  const firstFailure = async () => {
    while (open.size && failures === failed) await Promise.race(open);
    // Changes that are still on their way would keep the overlay up, over the button that closes a sheet.
    VekApiUI.loader.giveWay();
  };
  if (open.size) await covered(firstFailure());
  return failures === failed;
}

/** Waits until everything is saved, with an overlay over the page. False when something could not be saved, which is shown. */
async function allSaved(): Promise<boolean> {
  const before = failures;
  if (!(await settledSince(before))) return false;
  sendUnsaved();
  return settledSince(before);
}

/** Whether the clerk's last try to leave has failed, and she hasn't touched the page since. */
let hasStayed = false;
// If the clerk tries to leave by a tap in the page itself, `finish` has begun before this runs.
$(document).on('click input', () => void (hasStayed = false));

/**
 * Saves all changes before the window closes, also what is being typed. False when something could not be saved: the window then
 * stays, as it does the first time that the connection is dead. If the clerk goes back once more, it closes all the same.
 */
export async function finish(): Promise<boolean> {
  (document.activeElement as HTMLElement | null)?.blur();
  const [mayStay, before] = [!hasStayed, failures];
  sendUnsaved();
  const end = await whileAlive<unknown>(mayStay ? settledSince(before) : covered(settled()));
  hasStayed = mayStay && (failures > before || open.size > 0);
  if (hasStayed && end === undefined) {
    VekApiUI.loader.giveWay();
    void VekApiUI.showToast('没有收到答复，请核对数量');
  }
  return !hasStayed;
}
