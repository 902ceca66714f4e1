/** The parts of a date that have a wheel each, in the order in which one limits the next. */
export const order = ['year', 'month', 'day', 'hour', 'minute'] as const;
export type Part = (typeof order)[number];
export type Parts = Partial<Record<Part, number>>;

export const partsOf = (date: Date): Required<Parts> => ({
  year: date.getFullYear(), month: date.getMonth() + 1, day: date.getDate(), hour: date.getHours(), minute: date.getMinutes(),
});

export const partText = (part: Part, value: number): string => String(value).padStart(part === 'year' ? 4 : 2, '0');

/** "2024-03-05", or "03-05" without a year. */
export const dayText = (parts: Parts): string =>
  order.slice(0, 3).flatMap((part) => (parts[part] === undefined ? [] : partText(part, parts[part]))).join('-');

interface Bounds {
  /** The first and the last day that can be chosen. */
  first?: Date | null;
  last?: Date | null;
  /** The last year where no last day is given. */
  lastYear: number;
}

/** What a part may be when the parts before it are chosen. */
export function limits(part: Part, chosen: Parts, { first, last, lastYear }: Bounds): [number, number] {
  // A day without a year may be 29 February.
  const days = new Date(chosen.year ?? 2000, chosen.month ?? 1, 0).getDate();
  const free = { year: [1900, lastYear], month: [1, 12], day: [1, days], hour: [0, 23], minute: [0, 59] }[part];
  if (part === 'hour' || part === 'minute') return [free[0], free[1]];
  const before = order.slice(0, order.indexOf(part));
  const [start, end] = [first, last].map((date, side) => {
    const edge = date && partsOf(date);
    return edge && before.every((one) => chosen[one] === edge[one]) ? edge[part] : free[side];
  });
  return [start, Math.max(start, end)];
}

/** Brings wanted parts within their limits: the 31st is the last day of a shorter month. */
export function settle(wanted: Parts, bounds: Bounds): Parts {
  const parts: Parts = {};
  for (const part of order) {
    const value = wanted[part];
    if (value === undefined) continue;
    const [first, last] = limits(part, parts, bounds);
    parts[part] = Math.max(first, Math.min(last, value));
  }
  return parts;
}
