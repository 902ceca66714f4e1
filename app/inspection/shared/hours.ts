import { Dates } from 'core';

/** A time as "HH:mm"; `none` if there is no time. */
export function hourOf(time: string, none = ''): string {
  const date = Dates.getDate(time);
  return date ? Dates.format(date, 'HH:mm') : none;
}
