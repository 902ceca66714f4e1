import { day, dayText } from '../../server/days';

/** The first and the last day of a period. */
export interface Period {
  begin: string;
  end: string;
}

export const isIn = ({ begin, end }: Period, time: string): boolean => time.slice(0, 10) >= begin && time.slice(0, 10) <= end;

const isRunning = ({ begin, end }: Period): boolean => begin <= day() && end > day();

/** The same days a year earlier. If the period isn't over yet, only the days up to today count. */
export function yearBefore(period: Period): Period {
  const back = (date: string) => `${Number(date.slice(0, 4)) - 1}${date.slice(4)}`;
  return { begin: back(period.begin), end: back(isRunning(period) ? day() : period.end) };
}

/**
 * The period before: the previous month for a month, the previous seven days for seven days. If the period isn't over yet, the
 * period before is cut to the same length.
 */
export function periodBefore(period: Period): Period {
  const begin = new Date(`${period.begin}T00:00`);
  const next = new Date(`${period.end}T00:00`);
  next.setDate(next.getDate() + 1);
  const isOfMonths = begin.getDate() === 1 && next.getDate() === 1;
  const months = isOfMonths ? (next.getFullYear() - begin.getFullYear()) * 12 + next.getMonth() - begin.getMonth() : 0;
  const days = months ? 0 : Math.round((next.getTime() - begin.getTime()) / 86_400_000);
  const first = new Date(begin.getFullYear(), begin.getMonth() - months, begin.getDate() - days);

  const passed = Math.round((new Date(`${day()}T00:00`).getTime() - begin.getTime()) / 86_400_000);
  const last = isRunning(period)
    ? new Date(first.getFullYear(), first.getMonth(), first.getDate() + passed)
    : new Date(begin.getFullYear(), begin.getMonth(), begin.getDate() - 1);
  return { begin: dayText(first), end: dayText(last) };
}
