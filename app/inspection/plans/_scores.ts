/** Rounds away the errors of binary fractions. */
const round = (score: number) => Number(score.toFixed(4));

/**
 * All scores that can be given: every step below the full score, and the full score. Without a step these are only 0 and the full
 * score.
 */
export function scoresUpTo(full: number, step: number): number[] {
  const count = full <= 0 ? 0 : step > 0 ? Math.ceil(round(full / step)) : 1;
  return [...Array.from({ length: count }, (_, at) => round(at * step)), full];
}
