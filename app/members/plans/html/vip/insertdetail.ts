import { definePage, type ServerRecord, VekApiUI } from 'core';
import { approvePlan, offerApproval } from '../../_approval';
import { showMember } from '../../_member';
import { openPlan, planFrom } from '../../_plans';
import { linkedTo, showPlan } from '../../_touchPlan';

const { plan_id, msg } = device.page.params;

let planList: string[] = [];

/** A touch plan to be read, and to be approved by the store's manager. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showMember(msg);
    void openPlan(planFrom('TouchPlanDetailQueryService'), { plan_id, pageindex: 1, pagesize: 4 }, '', page.show);
  },

  show(plan: ServerRecord) {
    showPlan('read', plan);
    planList = linkedTo(plan);
    void offerApproval();
  },

  async approve() {
    if (!planList.length) return void VekApiUI.showToast('暂无关联返单计划不能审批');
    await approvePlan('insert', 'TouchPlanExamineUpdateService');
  },
});
