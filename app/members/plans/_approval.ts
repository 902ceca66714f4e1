import { mayManage, VekApi, VekApiUI } from 'core';
import { oneAtATime } from 'kit';
import { isAsRead } from './_opening';
import { change, offer, plans } from './_plans';

const { plan_id, msg, eventName } = device.page.params;

/** For a plan that is shown: a store's manager can approve it while it waits for that. */
export async function offerApproval(): Promise<void> {
  if (msg === '待审批' && (await mayManage())) offer('approve');
}

/** What the button does, once the plan stands there as it is by now. */
export const approval = (approve: () => unknown): (() => Promise<void>) =>
  oneAtATime(async () => (await isAsRead()) && approve());

/** The list that has opened the page loads anew too. */
export const approvePlan = (list: 'plan' | 'insert', service: string): Promise<void> =>
  change({
    list,
    service: `${plans}.${service}`,
    params: { plan_id, plan_sure_name: VekApi.getLoginUser().USERNAME },
    done: '审批成功',
    failed: '审批失败',
    saved: () => eventName && VekApiUI.sendEvent(eventName, {}, device.page.window, device.page.frame),
  });
