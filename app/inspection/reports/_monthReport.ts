// The pages that the report by months leads to.
import { type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { calendarOf, given } from './_common';

export const service = 'keloBrelService.serviceCkdepot';

export const reportFilter = given('business_unit', 'area', 'manage_type', 'query_date');

/** Opens what an inspector did at a store, on his latest day there. The row has all of this. */
export function openCalendar(row: ServerRecord): void {
  const content = 'html/OA/user_repot_analysis';
  const params = { ...calendarOf(row), date: text(row, 'lastcheck_date') };
  VekApiUI.openWindow('base', 'user_repot_analysis', { title: '巡店报告', content, ...params });
}
