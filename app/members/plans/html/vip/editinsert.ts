/*
 * Opens an existing touch plan in a mode that follows from the state handed over by the calling
 * page. `openPlan` gets the record and `show` draws it with the buttons for that mode; storing,
 * deleting and summing up then act on the plan shown.
 */
import { definePage, getClerkID, type ServerRecord, VekApiUI } from 'core';
import { form } from 'kit';
import { showMember } from '../../_member';
import { openPlan, savePlan } from '../../_openedPlan';
import { deletePlan, mayDelete, offer, oneLine, plans, sumUp } from '../../_plans';
import { loadStaff } from '../../_staff';
import { type Mode, readPlan, showPlan, touchPlan } from '../../_touchPlan';

const { plan_id, msg } = device.page.params;

const modes: Record<string, Mode> = { 待审批: 'edit', 已审批: 'summary' };
/**
 * A state that isn't in the table leaves the plan read-only, without buttons.
 */
const mode = modes[msg] ?? 'read';

/** A member's touch plan. The clerk can change it until it is approved, and then sums it up. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (mode === 'edit') void loadStaff();
    getClerkID();
    showMember(msg);
    void openPlan({ kind: touchPlan, params: { plan_id, pageindex: 1, pagesize: 4 }, show: page.show });
  },

  show(plan: ServerRecord) {
    showPlan(mode, plan);
    if (mode === 'edit') offer(mayDelete(plan) && 'del', 'store');
    else if (mode === 'summary') offer('summary');
  },

  // Reading the form is handed over as a function, and the plan id makes `readPlan` add the ids of
  // the stages.
  store: () => savePlan(() => readPlan(plan_id), { list: 'insert', service: `${plans}.TochPlanUpdateService`, done: '保存成功' }),

  del: () => deletePlan('insert'),

  async summary() {
    // Checked after `oneLine`, so the text tested for being empty is the one that is sent.
    const words = oneLine(form.value('summary'));
    if (!words) return void VekApiUI.showToast('总结内容不能为空');
    await sumUp('insert', words);
  },
});
