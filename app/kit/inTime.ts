/** The result of `work`, or undefined when it takes longer than this. The work itself goes on. */
export const inTime = <T>(work: Promise<T>, milliseconds: number): Promise<T | undefined> =>
  Promise.race([work, new Promise<undefined>((resolve) => setTimeout(resolve, milliseconds))]);
