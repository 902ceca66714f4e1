/** Percentages that make exactly 100. The first one takes what can't be divided: 33.34, 33.33, 33.33. */
export function evenShares(count: number, decimals = 2): number[] {
  const scale = 10 ** decimals;
  const part = Math.floor((100 * scale) / count);
  return Array.from({ length: count }, (_, at) => (at ? part : 100 * scale - part * (count - 1)) / scale);
}

/** The share that balances a change of this one: the next share, or the first after the last. */
export const partnerOf = (shares: unknown[], at: number): number => (at + 1) % shares.length;

/** Sets one percentage; its partner takes the difference. Undefined when a percentage would fall below 0. */
export function changeShare(shares: number[], at: number, value: number, decimals = 2): number[] | undefined {
  if (shares.length === 1) return [100];
  const scale = 10 ** decimals;
  const partner = partnerOf(shares, at);
  const changed = shares.map((share, position) => (position === at ? value : position === partner ? 0 : share));
  // Adding 0 turns a negative zero into a plain one.
  changed[partner] = Math.round((100 - changed.reduce((sum, share) => sum + share)) * scale) / scale + 0;
  return changed.every((share) => share >= 0) ? changed : undefined;
}
