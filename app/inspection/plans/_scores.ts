/** Without the traces of binary fractions. */
const round = (score: number) => Number(score.toFixed(4));

/** Every step below the full score, and the full score itself. Without a step there is nothing between none and all. */
export function scoresUpTo(full: number, step: number): number[] {
  const count = full <= 0 ? 0 : step > 0 ? Math.ceil(round(full / step)) : 1;
  return [...Array.from({ length: count }, (_, at) => round(at * step)), full];
}
