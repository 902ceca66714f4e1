/**
 * Runs functions one after another. A failed one doesn't stop the next:
 *
 *     const remarks = queue();
 *     const isSaved = await remarks.run(() => sendRemark(remark));
 */
export function queue() {
  let last: Promise<unknown> = Promise.resolve();
  return {
    run<T>(act: () => Promise<T>): Promise<T> {
      const turn = last.then(() => act());
      last = turn.catch(() => {});
      return turn;
    },

    /** Settles when the last function has ended. The promise stays the same one until another function is added. */
    ended: (): Promise<unknown> => last,
  };
}
