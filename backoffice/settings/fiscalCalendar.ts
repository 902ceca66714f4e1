import { dayText } from '../server/days';

export interface FiscalDay {
  YEAR_NUM: number;
  YEAR_DATE: string;
  MONTH_NUM: number;
  MONTH_BEG: string;
  MONTH_END: string;
  WEEK_NUM: number;
  WEEK_BEG: string;
  WEEK_END: string;
}

const date = (year: number, month: number, day: number) => dayText(new Date(year, month, day));

/** From next year on, the company closes its months on the 25th. A year still begins on 1 January and ends on 31 December. */
const closesEarly = (year: number) => year > new Date().getFullYear();

/** The first and the last day of a month in the company's books; `month` counts from 0. */
function monthIn(year: number, month: number): [begin: string, end: string] {
  if (!closesEarly(year)) return [date(year, month, 1), date(year, month + 1, 0)];
  return [month ? date(year, month - 1, 26) : date(year, 0, 1), month === 11 ? date(year, 11, 31) : date(year, month, 25)];
}

/** All days of this year and the next in the company's books. Weeks begin on Monday. Other years aren't set up. */
export function fiscalDays(): FiscalDay[] {
  const thisYear = new Date().getFullYear();
  return [thisYear, thisYear + 1].flatMap((year) => {
    const toMonday = (new Date(year, 0, 1).getDay() + 6) % 7;
    return Array.from({ length: 12 }, (_, month) => month).flatMap((month) => {
      const [MONTH_BEG, MONTH_END] = monthIn(year, month);
      const days: FiscalDay[] = [];
      for (let at = new Date(`${MONTH_BEG}T00:00`); dayText(at) <= MONTH_END; at.setDate(at.getDate() + 1)) {
        const nth = Math.round((Date.UTC(year, at.getMonth(), at.getDate()) - Date.UTC(year, 0, 1)) / 86_400_000);
        const week = Math.floor((nth + toMonday) / 7);
        const monday = week * 7 - toMonday + 1;
        days.push({
          YEAR_NUM: year,
          YEAR_DATE: dayText(at),
          MONTH_NUM: month + 1,
          MONTH_BEG,
          MONTH_END,
          WEEK_NUM: week + 1,
          WEEK_BEG: date(year, 0, monday),
          WEEK_END: date(year, 0, monday + 6),
        });
      }
      return days;
    });
  });
}
