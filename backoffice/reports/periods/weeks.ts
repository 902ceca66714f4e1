import { dayText } from '../../server/days';

export interface Week {
  /** The number and the days of the week, as "05(01-29~02-04)". */
  name: string;
  begin: string;
  end: string;
}

/** The weeks with at least one day in this year. They begin on Monday, and the first week contains 1 January. */
export function weeksOf(year: number): Week[] {
  const toMonday = (new Date(year, 0, 1).getDay() + 6) % 7;
  const weeks: Week[] = [];
  for (let monday = 1 - toMonday; new Date(year, 0, monday).getFullYear() <= year; monday += 7) {
    const [begin, end] = [monday, monday + 6].map((date) => dayText(new Date(year, 0, date)));
    const number = String(weeks.length + 1).padStart(2, '0');
    weeks.push({ name: `${number}(${begin!.slice(5)}~${end!.slice(5)})`, begin: begin!, end: end! });
  }
  return weeks;
}
