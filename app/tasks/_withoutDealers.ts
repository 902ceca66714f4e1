/*
 * Changes the task detail page so that its levels start at the stores. The new `getQuery` and
 * `askUnits` both start from `base.getQuery()`, the page's method before the change, and the rows
 * come from another service.
 */
import { basePage, changePage, isStoreUser, VekApi } from 'core';
import { request } from 'kit';
import type { page } from './html/task/detail';
import { queryOfPage, type TaskExecutionQuery, withTimes } from './_scope';

const base = basePage<typeof page>();

/** In some editions no companies stand above the stores, and a service of its own lists them and their clerks. */
changePage<typeof page>({
  getLevel() {
    const { clerk_ids, depot_ids } = queryOfPage();
    if (clerk_ids) return undefined;
    return depot_ids ? { unit: '导购', key: 'clerk_ids', keeps: 'depot_ids' } : { unit: '店铺', key: 'depot_ids' };
  },

  getQuery() {
    // Calling `base` avoids a call of itself. The cast hides from the type that `dealer_ids` is
    // missing here.
    const { dealer_ids: _, ...query } = base.getQuery();
    return query as TaskExecutionQuery;
  },

  askUnits({ order_column: orderColumn, order_type: orderType, pageIndex, pageSize }) {
    const { task_id: taskId, user_id, depot_ids, ...others } = withTimes(base.getQuery());
    const { USERID, DEPARTID } = VekApi.getLoginUser();
    const periods = {
      whBegDate: others.wh_beg_date,
      whEndDate: others.wh_end_date,
      rebuyBegDate: others.rebuy_beg_date,
      rebuyEndDate: others.rebuy_end_date,
    };
    // Days that weren't chosen are left out altogether, not sent as empty texts.
    return request('mira-service-mobile/api/mobile/viptask/app/details/user', {
      depotIds: depot_ids || (isStoreUser() ? DEPARTID : ''),
      taskId,
      userId: user_id || USERID,
      pageIndex,
      pageSize,
      orderColumn,
      orderType,
      ...Object.fromEntries(Object.entries(periods).filter(([, time]) => time)),
    });
  },
});
