import { Dates, type ServerRecord } from 'core';
import { text } from 'kit';

/** "HH:mm" of a time; `none` where there is none. */
export function hourOf(time: string, none = '--'): string {
  const date = Dates.getDate(time);
  return date ? Dates.format(date, 'HH:mm') : none;
}

/** When the inspector clocked at the store. */
export const clocksOf = (report: ServerRecord) => ({
  arrived: hourOf(text(report, 'in_date')),
  left: hourOf(text(report, 'out_date')),
});
