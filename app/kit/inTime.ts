import { VekApi } from 'core';

/** The result of `work`, or undefined when it takes longer than this. The work itself goes on. */
export const inTime = <T>(work: Promise<T>, milliseconds: number): Promise<T | undefined> =>
  Promise.race([work, new Promise<undefined>((resolve) => setTimeout(resolve, milliseconds))]);

/** The connection counts as dead when it brings no answer for so long. */
export const patienceMilliseconds = 5000;

/**
 * The result of `work`, or undefined when the connection is dead: for a user who wants to leave. The work may take several
 * requests, or wait for the user, who is being asked something.
 */
export async function whileAlive<T>(work: Promise<T>): Promise<T | undefined> {
  let hasEnded = false;
  const ended = work.finally(() => (hasEnded = true));
  for (;;) {
    const result = await inTime(ended, 500);
    const begun = VekApi.requesting?.taskid;
    if (hasEnded || (begun && Date.now() - begun >= patienceMilliseconds)) return result;
  }
}
