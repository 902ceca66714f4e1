import { definePage, VekApiUI } from 'core';
import { showMember } from '../../_member';
import { addPlan, plans } from '../../_plans';
import { prepareForm, readPlan, showPlan } from '../../_returnPlan';

/** Draws up how a member is to be brought back to the store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showMember();
    showPlan('edit');
    prepareForm();
  },

  async submit() {
    const params = readPlan();
    if (params) await addPlan({ list: 'plan', service: `${plans}.ReturnPlanClothingInsertService`, params, done: '保存成功' });
  },
});
