import { definePage } from 'core';
import { openCalendar, reportFilter, service } from '../../_monthReport';
import { given, visitsOf } from '../../_common';
import { listStores } from '../../_storeList';

/** The stores that were inspected in the report's month, with their inspectors. */
export const page = definePage({
  ready: () =>
    listStores({
      service: `${service}.QueryCKReportAreaAnalysisDetailService`,
      query: { ...reportFilter, ...given('area_code', 'department_city_code'), query_type: '1' },
      did: (inspector) => visitsOf(inspector, true),
      open: openCalendar,
    }),
});
