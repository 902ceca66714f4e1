/*
 * Sets up the shared approval page for touch plans, with its own service, page size and detail
 * window.
 */
import { getClerkID } from 'core';
import { request, text } from 'kit';
import { noticesOf } from '../../../shared/notices';
import { plans } from '../../_plans';
import { waitingPlans } from '../../_waiting';

/** The store's touch plans, for the manager to approve. */
export const page = waitingPlans({
  // Without a clerk's number nothing is sent; the list gets a failed result with a message
  // instead.
  service: async (params) =>
    getClerkID() ? request(`${plans}.VipGDDspQueryService`, params) : { success: false, msg: '获取导购编号失败', data: '' },
  pageSize: 10,
  searchesOnPull: true,
  noticesOf: (plan) => noticesOf({ birMsg: text(plan, 'birMsg') }),
  window: 'pland',
  title: '感动计划详情',
  content: 'html/vip/insertdetail',
});
