/*
 * Makes the region the area of the third tab instead of the nation, and asks another service for
 * the ranking, with the parameters renamed for it.
 */
import { changePage } from 'core';
import { request } from 'kit';
import type { page } from './style_sales_rank';

changePage<typeof page>({
  widestArea: ({ region }) => region,

  askRanking: ({ pageindex, pagesize, depot_id, order, type, date1, date2, search_key }) =>
    request('mira-service-mobile/api/mobile/goods/power/sale', {
      pageIndex: pageindex,
      pageSize: pagesize,
      depotId: depot_id,
      order,
      type,
      begDate: date1,
      endDate: date2,
      searchKey: search_key,
    }),
});
