import { Dates } from 'core';

/** The day of a time as "yyyy-MM-dd"; empty when it is none. */
export function dayOf(time: unknown): string {
  const date = Dates.getDate(time);
  return date ? Dates.format(date, 'yyyy-MM-dd') : '';
}

export const today = (): string => dayOf(new Date());
