import { Dates } from 'core';

export const monthOf = (date: Date): string => Dates.format(date, 'yyyy-MM');

/** The date that the page's opener asks for, or today. */
export const firstDate = (): Date => Dates.getDate(device.page.params.date) ?? new Date();

/** "2024-05-20 星期一" */
export const dayHeading = (day: string): string => Dates.format(Dates.getDate(day)!, 'yyyy-MM-dd EEE');
