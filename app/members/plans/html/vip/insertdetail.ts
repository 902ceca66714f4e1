import { definePage, type ServerRecord, VekApiUI } from 'core';
import { approval, approvePlan, offerApproval } from '../../_approval';
import { showMember } from '../../_member';
import { openPlan } from '../../_opening';
import { linkedTo, showPlan, touchPlan } from '../../_touchPlan';

const { plan_id, msg } = device.page.params;

let planList: string[] = [];

/** A touch plan to be read, and to be approved by the store's manager. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showMember(msg);
    void openPlan({ kind: touchPlan, params: { plan_id, pageindex: 1, pagesize: 4 }, show: page.show });
  },

  show(plan: ServerRecord) {
    showPlan('read', plan);
    planList = linkedTo(plan);
    void offerApproval();
  },

  approve: approval(async () => {
    if (!planList.length) return void VekApiUI.showToast('暂无关联返单计划不能审批');
    await approvePlan('insert', 'TouchPlanExamineUpdateService');
  }),
});
