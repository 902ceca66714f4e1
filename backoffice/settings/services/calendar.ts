import { dayText } from '../../server/days';
import { service } from '../../server/service';

const date = (year: number, month: number, day: number) => dayText(new Date(year, month, day));

/**
 * The days of this year in the company's books: its months are those of the calendar, its weeks begin on Monday. Other
 * years are not set up.
 */
function fiscalDays(): Record<string, string | number>[] {
  const year = new Date().getFullYear();
  const toMonday = (new Date(year, 0, 1).getDay() + 6) % 7;
  const count = (new Date(year + 1, 0, 1).getTime() - new Date(year, 0, 1).getTime()) / 86_400_000;
  return Array.from({ length: Math.round(count) }, (_, at) => {
    const month = new Date(year, 0, at + 1).getMonth();
    const week = Math.floor((at + toMonday) / 7);
    const monday = week * 7 - toMonday + 1;
    return {
      YEAR_NUM: year,
      YEAR_DATE: date(year, 0, at + 1),
      MONTH_NUM: month + 1,
      MONTH_BEG: date(year, month, 1),
      MONTH_END: date(year, month + 1, 0),
      WEEK_NUM: week + 1,
      WEEK_BEG: date(year, 0, monday),
      WEEK_END: date(year, 0, monday + 6),
    };
  });
}

service(
  'MiraBrelService.background.fiscalYear.QueryFiscalYearSettingService',
  { form: 'invoke', keys: 'query_type query_date' },
  ({ text }) => fiscalDays().filter((day) => String(day.YEAR_DATE).startsWith(text('query_date'))),
);

/** For how many years back members are listed. */
service('mira-service-mobile/api/mobile/vip/date', { form: 'microservice GET', keys: 'depotId type' }, () => 3);
