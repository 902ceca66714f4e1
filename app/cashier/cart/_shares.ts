/** Percentages that make exactly 100. The first one takes what can't be divided: 33.34, 33.33, 33.33. */
export function evenShares(count: number): number[] {
  const part = Math.floor(10000 / count);
  return Array.from({ length: count }, (_, at) => (at ? part : 10000 - part * (count - 1)) / 100);
}

/**
 * Sets one percentage; the next one, after the last the first, takes the difference. Undefined when that can't be.
 */
export function changeShare(shares: number[], at: number, value: number): number[] | undefined {
  if (shares.length === 1) return [100];
  const partner = (at + 1) % shares.length;
  const changed = shares.map((share, position) => (position === at ? value : position === partner ? 0 : share));
  changed[partner] = Math.round((100 - changed.reduce((sum, share) => sum + share)) * 100) / 100;
  return changed.every((share) => share >= 0) ? changed : undefined;
}
