// What the app knows of changes that are on their way to the server, and of those whose outcome nobody knows.
import { Vek, VekApi, VekApiUI } from 'core';

const eventName = 'kitChange';

/** Told to all pages when a change begins, and when it has ended. */
interface Change {
  id: string;
  window: string;
  /** The person goes on meanwhile. */
  isQuiet?: boolean;
  /** Nothing will be changed, but the person has to wait for it. */
  isReading?: boolean;
  /** Undefined while it is under way; false when what is shown may be old. */
  isKnown?: boolean;
}

// ------------------------------------------------------------------------------------------------------ Who has to wait

/** When the changes were begun that hold this page open. */
const awaited = new Map<string, number>();
/** Milliseconds. There may never be an answer. */
const longest = 60_000;

/** Whether somebody waits for the outcome of a change: who left now would not learn it. */
export const isSending = (): boolean => [...awaited.values()].some((begin) => Date.now() - begin < longest);

function note({ id, isQuiet, isKnown }: Change): void {
  if (isKnown === undefined && !isQuiet) awaited.set(id, Date.now());
  else awaited.delete(id);
}

/** From now on the changes of all pages in this window count: those of its tabs and pop-ups too. */
export function heedWindow(): void {
  VekApiUI.addEventCallback(eventName, (change: Change) => change.window === device.page.window && note(change));
}

// ------------------------------------------------------------------------------------------------ What other pages show

/** Tells all pages that a change begins; what it answers tells them how it has ended. */
export function announce(kind: Pick<Change, 'isQuiet' | 'isReading'>): (isKnown: boolean) => void {
  const begun = { ...kind, id: `${Date.now()}${Math.random()}`, window: device.page.window };
  const tell = (isKnown?: boolean) => {
    note({ ...begun, isKnown });
    VekApiUI.sendEvent(eventName, { ...begun, isKnown });
  };
  tell();
  return tell;
}

/** Keeps the window open until this has ended, though it changes nothing that pages show. */
export function keepOpen<T>(work: () => Promise<T>): Promise<T> {
  const tell = announce({ isReading: true });
  return work().finally(() => tell(true));
}

/**
 * Calls `readAnew` after a change that was refused or left unanswered: at once in its own window, in others when they
 * show again. So it does when a window has closed before its change had ended.
 */
export function onDoubt(readAnew: () => unknown): void {
  const open = new Set<string>();
  VekApiUI.addEventCallback(eventName, ({ id, window, isKnown, isReading }: Change) => {
    if (isReading) return;
    if (isKnown) open.delete(id);
    else if (window !== device.page.window) open.add(id);
    else if (isKnown === false) readAnew();
  });
  VekApiUI.onWindowShow(() => {
    if (!open.size) return;
    open.clear();
    readAnew();
  });
}

// -------------------------------------------------------------------------------------------------- Unanswered changes

const storeKey = 'unansweredChanges';
/** Who does the same again later means it. */
const memory = 60 * 60 * 1000;
/** A time to the second is that of the sending: the same change has another one later. */
const sendingTime = /(\d{4}-\d\d-\d\d) \d\d:\d\d:\d\d/g;

const withoutPasswords = (name: string, value: unknown) => (/password|pwd/i.test(name) ? undefined : value);

/**
 * Changes without an answer outlast their page, for it may be left and opened anew, and the app may end before the answer
 * comes. Their notes hold no word of what was sent.
 */
export function noteOf(...change: unknown[]) {
  const user = VekApi.getLoginUser().USERID;
  const digest = VekApi.MD5(JSON.stringify([user, ...change], withoutPasswords).replace(sendingTime, '$1'));
  const read = (): Record<string, number> => {
    const kept = Object.entries<number>(Vek.getJson(Vek.storage(storeKey)));
    return Object.fromEntries(kept.filter(([, time]) => Math.abs(Date.now() - time) < memory));
  };
  const write = (notes: Record<string, number>) => void Vek.storage(storeKey, JSON.stringify(notes));
  return {
    id: digest,
    exists: (): boolean => digest in read(),
    keep: () => write({ ...read(), [digest]: Date.now() }),
    drop() {
      const { [digest]: was, ...others } = read();
      if (was) write(others);
    },
  };
}
