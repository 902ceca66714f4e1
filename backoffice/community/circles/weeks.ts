import { dayText } from '../../server/days';

const dateOf = (day: string) => {
  const [year, month, date] = day.split('-').map(Number);
  return new Date(year!, month! - 1, date);
};

/** The Monday of the week to which a day belongs. */
export function mondayOf(day: string): string {
  const date = dateOf(day);
  date.setDate(date.getDate() - ((date.getDay() + 6) % 7));
  return dayText(date);
}

/** A year's weeks are counted from its first Monday. */
export function weekNumber(monday: string): number {
  const date = dateOf(monday);
  const dayOfYear = Math.round((date.getTime() - new Date(date.getFullYear(), 0, 1).getTime()) / 86_400_000) + 1;
  return Math.ceil(dayOfYear / 7);
}
