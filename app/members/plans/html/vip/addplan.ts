/*
 * Shows an empty return plan form for the member and, on submit, saves what `readPlan` reads from
 * it, unless that is undefined.
 */
import { definePage, VekApiUI } from 'core';
import { showMember } from '../../_member';
import { change, plans } from '../../_plans';
import { prepareForm, readPlan, showPlan } from '../../_returnPlan';

/** Plans how to bring a member back to the store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showMember();
    showPlan('edit');
    prepareForm();
  },

  async submit() {
    const params = readPlan();
    // The edit page saves through this service too, but passes its plan id to `readPlan`.
    const service = `${plans}.ReturnPlanClothingInsertService`;
    if (params) await change({ list: 'plan', service, params, done: '保存成功', repeatable: false });
  },
});
