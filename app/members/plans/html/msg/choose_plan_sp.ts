import { request } from 'kit';
import { noticesOf } from '../../../shared/notices';
import { plans } from '../../_plans';
import { waitingPlans } from '../../_waiting';

/** The store's return plans, for the manager to approve. */
export const page = waitingPlans({
  service: (params) => request(`${plans}.VipFdDspQueryService`, params),
  pageSize: 15,
  noticesOf,
  window: `${device.page.window}_plandetail`,
  title: '返单计划详情',
  content: 'html/vip/plandetail',
});
