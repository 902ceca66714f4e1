/*
 * Fetches one return plan by the `plan_id` that the page was opened with, and draws it for reading
 * once the layout stands.
 */
import { definePage, VekApiUI } from 'core';
import { openPlan } from '../../_openedPlan';
import { returnPlan, showPlan } from '../../_returnPlan';

const { plan_id } = device.page.params;

/** The return plan that led to a purchase. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void openPlan({ kind: returnPlan, params: { plan_id, pageindex: 1, pagesize: 4 }, show: (plan) => showPlan('read', plan) });
  },
});
