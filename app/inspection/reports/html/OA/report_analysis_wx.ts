import { definePage } from 'core';
import { reportFilter, service } from '../../_monthReport';
import { given } from '../../_common';
import { listStores } from '../../_storeList';

/** The stores that nobody has inspected in the report's month. */
export const page = definePage({
  ready: () =>
    listStores({
      service: `${service}.QueryCKReportAreaAnalysisDetailService`,
      query: { ...reportFilter, ...given('area_code', 'department_city_code'), query_type: '2' },
    }),
});
