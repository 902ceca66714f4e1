import { type FiscalDay, fiscalDays } from '../fiscalCalendar';
import { service } from '../../server/service';

/** How a year, a month or a day is written, by the kind of period that the call asks for. */
const periodOf: Record<string, (day: FiscalDay) => string> = {
  '0': (day) => String(day.YEAR_NUM),
  '1': (day) => `${day.YEAR_NUM}-${String(day.MONTH_NUM).padStart(2, '0')}`,
  '2': (day) => day.YEAR_DATE,
};

service(
  'MiraBrelService.background.fiscalYear.QueryFiscalYearSettingService',
  { form: 'invoke', keys: 'query_type query_date' },
  ({ text }) => fiscalDays().filter((day) => periodOf[text('query_type')]?.(day) === text('query_date')),
);

/** The number of years for which members are listed. */
service('mira-service-mobile/api/mobile/vip/date', { form: 'microservice GET', keys: 'depotId type' }, () => 3);
