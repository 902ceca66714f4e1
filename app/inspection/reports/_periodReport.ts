// The pages that the report by periods leads to.
import { type ServerRecord, VekApi, VekApiUI } from 'core';
import { text, today } from 'kit';
import { byCompany, calendarOf, given } from './_common';

/** "1" for planned inspections, "2" for free ones. */
export const report_type = text(device.page.params, 'report_type') || '1';

export const reportFilter = given(
  'business_unit',
  'area',
  'manage_type',
  'query_date',
  'area_code',
  'department_city_code',
  'beg_date',
  'end_date',
  'plan_id',
  'dealer_id',
  'dealer_ids',
);

/** One edition asks other services, which answer the same by retail companies. */
export const service = (name: string): string => (VekApi.appConfig().channel === 'tkw' ? byCompany(name) : name);

/** Opens what an inspector did at a store. The row names both. */
export function openCalendar(row: ServerRecord, more: ServerRecord = {}): void {
  const { beg_date, end_date } = reportFilter;
  VekApiUI.openWindow('base', 'new_user_repot_analysis', {
    title: report_type === '2' ? '整改任务记录' : '巡店报告',
    content: 'html/check_depot/new_user_repot_analysis',
    ...calendarOf(row),
    // The period may end after today.
    date: [end_date, today()].sort()[0],
    beg_date,
    end_date,
    report_type,
    ...more,
  });
}
