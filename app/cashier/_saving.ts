import { keepOpen, queue } from 'kit';
import { change } from './_sale';

const changes = queue();

/**
 * Changes of the bill reach the server one after another, in the order in which they were made. Who leaves meanwhile is held
 * until the last has got there: it would be lost with the window.
 */
export function inTurn<T>(act: () => Promise<T>): Promise<T> {
  const turn = changes.run(act);
  void keepOpen(changes.ended);
  return turn;
}

export const save = (...request: Parameters<typeof change>): ReturnType<typeof change> => inTurn(() => change(...request));

/** The bill is read, and goes to the checkout, with all that was changed on the screen. */
export const allSaved = changes.ended;
