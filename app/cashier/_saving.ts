import { keepOpen, queue } from 'kit';
import { change } from './_sale';

const changes = queue();

/**
 * Sends changes of the bill to the server one after another, in the order in which they were made. The window stays open until
 * the last one has arrived; otherwise that change would be lost.
 */
export function inTurn<T>(act: () => Promise<T>): Promise<T> {
  const turn = changes.run(act);
  void keepOpen(changes.ended);
  return turn;
}

export const save = (...request: Parameters<typeof change>): ReturnType<typeof change> => inTurn(() => change(...request));

/** Waits until all changes are saved, so that the bill is read, and goes to the checkout, as the screen shows it. */
export const allSaved = changes.ended;
