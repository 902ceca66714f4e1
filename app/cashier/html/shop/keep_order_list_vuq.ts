/*
 * Replaces the page's bill query with a POST to the keepingbill list service, limited to the login
 * user's DEPARTID.
 */
import { changePage, VekApi } from 'core';
import { request } from 'kit';
import type { page } from './keep_order_list';

changePage<typeof page>({
  queryBills: (pageIndex, pageSize) =>
    request('mira-service-bills/api/bills/checkout/keepingbill/list', {
      method_type: 'POST',
      depotId: VekApi.getLoginUser().DEPARTID,
      pageIndex,
      pageSize,
      content_type: 'application/json',
    }),
});
