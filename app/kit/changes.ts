// How pages tell each other of changes that are on their way to the server.
import { VekApi, VekApiUI } from 'core';
import { patienceMilliseconds } from './inTime';

const eventName = 'kitChange';

/** Sent to all pages when a change begins, and again when it has ended. */
interface Change {
  id: string;
  window: string;
  /** The user goes on working during the change. */
  isQuiet?: boolean;
  /** Leaving now would lose what can't be made again: a form whose photos are still uploading, or the record of a call. */
  mustEnd?: boolean;
  /** The request only reads, but the user has to wait for its answer. */
  isReading?: boolean;
  /** Undefined while the change is under way; false when pages may show old data after it. */
  isKnown?: boolean;
}

// ---------------------------------------------------------------------------------------------- What the user waits for

/** After this time the window may close even if something would be lost: there may never be an answer. */
const longestWaitMilliseconds = 60_000;

/** The changes for which this window stays open, by id, with the time that each may take without an answer. */
const awaited = new Map<string, number>();
/** When one of them last began, went on with a further request, or ended: on a slow line they may wait for each other. */
let lastSign = 0;

/** Whether a change is under way whose outcome the user would miss by leaving now. */
export const isSending = (): boolean => [...awaited.values()].some((patience) => Date.now() - lastSign < patience);

function note({ id, isQuiet, mustEnd, isKnown }: Change): void {
  if (isQuiet) return;
  // A pop-up that was left during a change never tells how that ended.
  for (const [left, patience] of awaited) if (Date.now() - lastSign >= patience) awaited.delete(left);
  lastSign = Date.now();
  if (isKnown === undefined) awaited.set(id, mustEnd ? longestWaitMilliseconds : patienceMilliseconds);
  else awaited.delete(id);
}

/** From now on `isSending` also counts the changes of this window's other pages: its tabs and pop-ups. */
export function heedWindow(): void {
  VekApiUI.addEventCallback(eventName, (change: Change) => change.window === device.page.window && note(change));
}

// ------------------------------------------------------------------------------------------------ What other pages show

/** For each change of this page that is under way, the function that tells all pages so. */
const underWay = new Set<() => void>();
// One change may take several requests. Each further one shows that the connection is alive.
VekApi.on('TaskBegun', () => underWay.forEach((tell) => tell()));

/** Tells all pages that a change begins. The function that it returns tells them that the change has ended. */
export function announce(kind: Pick<Change, 'isQuiet' | 'mustEnd' | 'isReading'>): (isKnown: boolean) => void {
  const begun = { ...kind, id: `${Date.now()}${Math.random()}`, window: device.page.window };
  const tell = (isKnown?: boolean) => {
    note({ ...begun, isKnown });
    VekApiUI.sendEvent(eventName, { ...begun, isKnown });
    underWay[isKnown === undefined ? 'add' : 'delete'](tell);
  };
  tell();
  return tell;
}

/**
 * Keeps the window open until `work` has ended, though `work` changes nothing that other pages show. On a dead line the
 * user may leave soon, unless the work `mustEnd`, as an upload without which a form would be lost.
 */
export function keepOpen<T>(work: () => Promise<T>, { mustEnd = false } = {}): Promise<T> {
  const tell = announce({ isReading: true, mustEnd });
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
