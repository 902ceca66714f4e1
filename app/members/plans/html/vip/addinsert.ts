/*
 * Shows an empty touch plan form for the member and sends what `readPlan` collects as a new plan.
 */
import { definePage, VekApiUI } from 'core';
import { showMember } from '../../_member';
import { change, plans } from '../../_plans';
import { loadStaff } from '../../_staff';
import { readPlan, showPlan } from '../../_touchPlan';

/** Plans a touching gesture for a member. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Starts early and isn't awaited, so the staff may be there before a row asks for them.
    void loadStaff();
    showMember();
    showPlan('edit');
  },

  async submit() {
    // No plan id is passed, so the stages carry no ids. On undefined the clerk has already been
    // told what is missing.
    const params = readPlan();
    if (!params) return;
    await change({
      list: 'insert',
      service: `${plans}.TochPlanInsertService`,
      params,
      done: '提交审批成功',
      failed: '提交审批失败',
      repeatable: false,
    });
  },
});
