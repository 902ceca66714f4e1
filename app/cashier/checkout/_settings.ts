import { getSystemParameter } from 'core';
import { depot_id } from '../_sale';

/** Reads a setting once. After a failure, which is shown, the answer is undefined, and the next call reads it again. */
function setting(code: string, scope = depot_id): () => Promise<string | undefined> {
  let known: Promise<string | undefined> | undefined;
  return () =>
    (known ??= getSystemParameter(code, scope, null, true).then((value) => {
      if (value === undefined) known = undefined;
      return value;
    }));
}

// What the store has set for its checkout: "1" for yes, unless a setting says otherwise.

/** Whether the bill has to name its shift, and how the customer was won. */
export const needsShift = setting('5141');
export const needsChannel = setting('5092');

/** How the holder of a stored-value card proves himself: "0" by a password, "1" by a code by SMS, otherwise not at all. */
export const cardCheck = setting('1117', '0');

/** Whether the clerk may choose the store that ships each line, and whether she has to. */
export const mayNameSender = setting('5115');
export const mustNameSender = setting('5116');
