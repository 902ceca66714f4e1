import { Dates } from 'core';

/** "HH:mm" of a time; `none` where there is none. */
export function hourOf(time: string, none = ''): string {
  const date = Dates.getDate(time);
  return date ? Dates.format(date, 'HH:mm') : none;
}
