/*
 * Opens a touch plan for reading and lets it be approved. `show` draws the plan and keeps its
 * linked plans in `planList`; `approve` reads that list, so a plan with no links gets a toast and
 * no approval request.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { approval, approvePlan, openForApproval } from '../../_approval';
import { linkedTo, showPlan, touchPlan } from '../../_touchPlan';

let planList: string[] = [];

/** Shows a touch plan for reading. The store's manager can approve it here. */
export const page = definePage({
  ready: () => openForApproval({ kind: touchPlan, waiting: 'VipGDDspQueryService', show: page.show }),

  show(plan: ServerRecord) {
    showPlan('read', plan);
    planList = linkedTo(plan);
  },

  approve: approval(async () => {
    if (!planList.length) return void VekApiUI.showToast('暂无关联返单计划不能审批');
    await approvePlan('insert', 'TouchPlanExamineUpdateService');
  }),
});
