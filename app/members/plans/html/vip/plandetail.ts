import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { rowsOf, text } from 'kit';
import { approvePlan, offerApproval } from '../../_approval';
import { showMember } from '../../_member';
import { oneLine, openPlan, planFrom } from '../../_plans';
import { showPlan } from '../../_returnPlan';

const { plan_id, msg } = device.page.params;

const needed = ['plansub_rate', 'plansub_top', 'main_buy', 'vip_problem', 'problem_response'];

let lines: ServerRecord[] = [];

/** A return plan to be read, and to be approved by the store's manager. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showMember(msg);
    void openPlan(planFrom('ReturnPlanDetailQueryService'), { plan_id, pageindex: 1, pagesize: 4 }, '', page.show);
  },

  show(plan: ServerRecord) {
    showPlan('read', plan);
    lines = rowsOf(VekApi.getVal(plan, 'listdetail', '1'));
    void offerApproval();
  },

  /** Goods need words before a clerk can recommend them. */
  checkCanCommit(commit: () => unknown): unknown {
    if (lines.every((line) => needed.every((name) => oneLine(text(line, name))))) return commit();
    return void VekApiUI.showToast('信息填写不完整');
  },

  approve: () => page.checkCanCommit(() => approvePlan('plan', 'ReturnIsXamineUpdateService')),
});
