/*
 * Lists members for a clerk, a date and a query name taken from the page's parameters, while the
 * user and store come from the login. The sort bar is removed because this query sends no order.
 */
import { $, definePage, getParameter, VekApi } from 'core';
import { runOptionForClerk } from '../../../_options';
import { showBehind } from '../../_behind';

/** The members behind a count of one clerk, or of all clerks of the store. */
export const page = definePage({
  ready() {
    $('.sort-bar').remove();
    const { USERID: user_id, DEPARTID: depotId } = VekApi.getLoginUser();
    const given = (name: string) => getParameter(name) ?? '';
    showBehind({
      service: 'mira-service-mobile/api/mobile/analyse/query/sub',
      // The names differ from the `pageindex` and `pagesize` of the details page.
      paging: (pageIndex, pageSize) => ({ pageIndex, pageSize }),
      query: (search) => ({
        user_id,
        depotId,
        clerkId: given('clerkId'),
        date: given('date'),
        qryName: given('qryName'),
        search,
        method_type: 'GET',
      }),
    });
  },

  onVipOpClick: runOptionForClerk,
});
