// How pages tell each other of changes that are on their way to the server.
import { VekApiUI } from 'core';

const eventName = 'kitChange';

/** Sent to all pages when a change begins, and again when it has ended. */
interface Change {
  id: string;
  window: string;
  /** The user goes on working during the change. */
  isQuiet?: boolean;
  /** The request only reads, but the user has to wait for its answer. */
  isReading?: boolean;
  /** Undefined while the change is under way; false when pages may show old data after it. */
  isKnown?: boolean;
}

// ---------------------------------------------------------------------------------------------- What the user waits for

/** The changes for which this window stays open, by id, with the time when each began. */
const awaited = new Map<string, number>();
/** After this time the window may close without an answer: there may never be one. */
const longestWaitMilliseconds = 60_000;

/** Whether a change is under way whose outcome the user would miss by leaving now. */
export const isSending = (): boolean => [...awaited.values()].some((begin) => Date.now() - begin < longestWaitMilliseconds);

function note({ id, isQuiet, isKnown }: Change): void {
  if (isKnown === undefined && !isQuiet) awaited.set(id, Date.now());
  else awaited.delete(id);
}

/** From now on `isSending` also counts the changes of this window's other pages: its tabs and pop-ups. */
export function heedWindow(): void {
  VekApiUI.addEventCallback(eventName, (change: Change) => change.window === device.page.window && note(change));
}

// ------------------------------------------------------------------------------------------------ What other pages show

/** Tells all pages that a change begins. The function that it returns tells them that the change has ended. */
export function announce(kind: Pick<Change, 'isQuiet' | 'isReading'>): (isKnown: boolean) => void {
  const begun = { ...kind, id: `${Date.now()}${Math.random()}`, window: device.page.window };
  const tell = (isKnown?: boolean) => {
    note({ ...begun, isKnown });
    VekApiUI.sendEvent(eventName, { ...begun, isKnown });
  };
  tell();
  return tell;
}

/** Keeps the window open until `work` has ended, though `work` changes nothing that other pages show. */
export function keepOpen<T>(work: () => Promise<T>): Promise<T> {
  const tell = announce({ isReading: true });
  return work().finally(() => tell(true));
}

/**
 * Calls `readAnew` after a change that was refused or left unanswered, or whose window closed before the answer came.
 * The page reads at once if the change was made in its own window, otherwise when its window shows again.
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
