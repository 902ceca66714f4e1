import { definePage, VekApiUI } from 'core';
import { openPlan, planFrom } from '../../_plans';
import { showPlan } from '../../_returnPlan';

const { plan_id } = device.page.params;

/** The return plan that a purchase came of. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const asked = { plan_id, pageindex: 1, pagesize: 4 };
    void openPlan(planFrom('ReturnPlanDetailQueryService'), asked, '', (plan) => showPlan('read', plan));
  },
});
