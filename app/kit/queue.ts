/**
 * Runs acts one after another, also after one that has failed:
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

    /** Ends with the last act. As long as none has come since, it is the same promise. */
    ended: (): Promise<unknown> => last,
  };
}
