// What pages tell each other of changes that are on their way to the server.
import { VekApiUI } from 'core';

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
