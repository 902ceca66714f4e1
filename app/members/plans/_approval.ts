import { mayManage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { oneAtATime, onDoubt, request, rowsOf, text } from 'kit';
import { showMember } from './_member';
import { isAsRead, openPlan, type PlanKind } from './_openedPlan';
import { change, offer, plans } from './_plans';

const { plan_id, vip_code, eventName } = device.page.params;
let { msg } = device.page.params;

async function offerApproval(): Promise<void> {
  if (msg === '待审批' && (await mayManage())) offer('approve');
}

/**
 * The plan's details don't have its state. The list of plans to approve has it, even for a plan that the manager has approved.
 */
async function readState(waiting: string): Promise<void> {
  const ofMember = { pageindex: 1, pagesize: 15, depot_id: VekApi.getLoginUser().DEPARTID, paramName: vip_code };
  const { data } = await request(`${plans}.${waiting}`, ofMember);
  const now = text(
    rowsOf(data).find((plan) => text(plan, 'plan_id') === String(plan_id)),
    'msg',
  );
  if (!now || now === msg) return;
  msg = now;
  showMember(msg);
  offer();
}

interface Approval {
  kind: PlanKind;
  /** The service that lists the store's plans of this kind for their approval. */
  waiting: string;
  show(plan: ServerRecord): void;
}

/** Shows a plan for reading. If the plan waits for approval, the store's manager can approve it. */
export function openForApproval({ kind, waiting, show }: Approval): void {
  VekApiUI.initLayout();
  showMember(msg);
  if (msg) onDoubt(() => readState(waiting));
  void openPlan({
    kind,
    params: { plan_id, pageindex: 1, pagesize: 4 },
    show(plan) {
      show(plan);
      void offerApproval();
    },
  });
}

/** Runs `approve` when the button is tapped, but only if the page shows the plan as it is now. */
export const approval = (approve: () => unknown): (() => Promise<void>) =>
  oneAtATime(async () => (await isAsRead()) && approve());

/** Approves the plan. The list that has opened the page then loads anew. */
export const approvePlan = (list: 'plan' | 'insert', service: string): Promise<void> =>
  change({
    list,
    service: `${plans}.${service}`,
    params: { plan_id, plan_sure_name: VekApi.getLoginUser().USERNAME },
    done: '审批成功',
    failed: '审批失败',
    saved: () => eventName && VekApiUI.sendEvent(eventName, {}, device.page.window, device.page.frame),
  });
