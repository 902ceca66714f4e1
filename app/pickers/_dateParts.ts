/** The parts of a date that have a wheel. Each one limits those after it. */
export const order = ['year', 'month', 'day', 'hour', 'minute'] as const;
export type Part = (typeof order)[number];
export type Parts = Partial<Record<Part, number>>;

export const leapYear = 2000;

export const partsOf = (date: Date): Required<Parts> => ({
  year: date.getFullYear(),
  month: date.getMonth() + 1,
  day: date.getDate(),
  hour: date.getHours(),
  minute: date.getMinutes(),
});

export const partText = (part: Part, value: number): string => String(value).padStart(part === 'year' ? 4 : 2, '0');

/** "2024-03-05", or "03-05" without a year. */
export const dayText = (parts: Parts): string =>
  order
    .slice(0, 3)
    .flatMap((part) => (parts[part] === undefined ? [] : partText(part, parts[part])))
    .join('-');

export type Span = [first: number, last: number];

export interface Bounds {
  /** The first and the last day that can be chosen. */
  first?: Date | null;
  last?: Date | null;
  /** The first and last value of each part, where `first` and `last` set no limit. */
  spans: Record<Part, Span>;
  /** Whether there is no wheel for the year. Any day can then be chosen, 29 February too. */
  anyYear: boolean;
}

/** The first and last value of a part when the parts before it are chosen. */
export function limits(part: Part, chosen: Parts, { first, last, spans, anyYear }: Bounds): Span {
  if (part === 'hour' || part === 'minute') return spans[part];
  const days = new Date(anyYear ? leapYear : chosen.year!, chosen.month ?? 1, 0).getDate();
  const free = spans[part].map((end) => (part === 'day' ? Math.min(end, days) : end));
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

/**
 * The nearest day that can be chosen. If year, month and day were limited one by one, 3 January of next year would become 3
 * January of this year.
 */
export function nearest(parts: Parts, { first, last }: Bounds): Parts {
  const { year, month, day } = parts;
  if (year === undefined || month === undefined || day === undefined) return parts;
  const date = new Date(year, month - 1, day);
  const edge = (last && date > last && last) || (first && date < first && first);
  if (!edge) return parts;
  const { hour: _, minute: __, ...nearestDay } = partsOf(edge);
  return { ...parts, ...nearestDay };
}
