import { change } from './_sale';

let last: Promise<unknown> = Promise.resolve();

/** Changes of the bill reach the server one after another, in the order in which they were made. */
export function inTurn<T>(act: () => Promise<T>): Promise<T> {
  const done = last.then(act);
  last = done.catch(() => {});
  return done;
}

export const save = (...request: Parameters<typeof change>): ReturnType<typeof change> => inTurn(() => change(...request));

/** The bill is read, and goes to the checkout, with all that was changed on the screen. */
export const allSaved = (): Promise<unknown> => last;
