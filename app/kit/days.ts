import { Dates } from 'core';

const written = (time: unknown, pattern: string): string => {
  const date = Dates.getDate(time);
  return date ? Dates.format(date, pattern) : '';
};

/** The day of a time as "yyyy-MM-dd"; empty when `time` is no time. */
export const dayOf = (time: unknown): string => written(time, 'yyyy-MM-dd');

export const today = (): string => dayOf(new Date());

/** The picker's `endyear` for a day that may lie ahead: in December people plan for January. */
export const nextYear = (): number => new Date().getFullYear() + 1;

/** A time as detail pages write it, "2026-12-27 09:30"; without the clock's time at midnight. */
export const timeOf = (time: unknown): string => written(time, 'yyyy-MM-dd HH:mm').replace(/ 00:00$/, '');

/** A time as lists write it: "12-27 09:30". The year is written only when it isn't the current one. */
export const shortTime = (time: unknown): string => timeOf(time).replace(`${new Date().getFullYear()}-`, '');
