import { Dates } from 'core';

export const dayOf = (date: Date): string => Dates.format(date, 'yyyy-MM-dd');
export const monthOf = (date: Date): string => Dates.format(date, 'yyyy-MM');
export const today = (): string => dayOf(new Date());

/** A day that the server or an opener wrote, as "yyyy-MM-dd"; empty when it is none. */
export function readDay(given: unknown): string {
  const date = Dates.getDate(given);
  return date ? dayOf(date) : '';
}

/** The date that the page's opener asks for, or today. */
export const firstDate = (): Date => Dates.getDate(device.page.params.date) ?? new Date();

/** "2024-05-20 星期一" */
export const dayHeading = (day: string): string => Dates.format(Dates.getDate(day)!, 'yyyy-MM-dd EEE');
