import { definePage } from 'core';
import { reportFilter, service } from '../../_periodReport';
import { listStores } from '../../_storeList';

/** The stores that nobody has inspected in the report's period. */
export const page = definePage({
  ready: () =>
    listStores({
      service: service('MiraBrelService.checkDepot.PageQueryManagerAreaAnalysisDetailService'),
      query: { ...reportFilter, query_type: '2' },
    }),
});
