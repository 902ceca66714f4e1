/*
 * Opens an existing return plan to be edited, summed up or read, depending on the state handed
 * over by the calling page. `openPlan` gets the record and passes it to `show`, which draws the
 * form and offers the buttons of that mode. A summary covers the plan as a whole and the result of
 * each of its lines.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { form, Header } from 'kit';
import { showMember } from '../../_member';
import { openPlan, savePlan } from '../../_openedPlan';
import { deletePlan, mayDelete, offer, oneLine, plans, sumUp } from '../../_plans';
import { linesWith, type Mode, prepareForm, readPlan, returnPlan, showPlan } from '../../_returnPlan';

const { plan_id, msg } = device.page.params;

const modes: Record<string, Mode> = { 待审批: 'edit', 已审批: 'summary', 已销售: 'summary', 已到店: 'summary' };
/**
 * Three states lead to summing up; one that isn't in the table leaves the plan read-only.
 */
const mode = modes[msg] ?? 'read';

/** A member's return plan. The clerk can change it until it is approved, and then sums it up. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showMember(msg);
    if (mode === 'edit') prepareForm();
    void openPlan({ kind: returnPlan, params: { plan_id }, failure: '查询返单计划详情失败', show: page.show });
  },

  show(plan: ServerRecord) {
    showPlan(mode, plan);
    if (mode === 'edit') {
      Header.setButton({ rightBtnText: '提交' });
      offer(mayDelete(plan) && 'del', 'store');
    } else if (mode === 'summary') offer('summary');
  },

  // Both buttons send the same parameters to the same service; `words` changes just the messages,
  // such as `保存成功` or `保存失败`.
  save(words: string) {
    const service = `${plans}.ReturnPlanClothingInsertService`;
    return savePlan(() => readPlan(plan_id), { list: 'plan', service, done: `${words}成功`, failed: `${words}失败` });
  },

  store: () => page.save('保存'),
  onRightBtnClick: () => page.save('提交审批'),
  del: () => deletePlan('plan', { title: '删除提示', msg: '确定要删除该返单计划吗?' }),

  async summary() {
    const lines = linesWith(['result_analysis']);
    const words = oneLine(form.value('summary'));
    // A single line without a result is enough to stop the summary, even if the text itself is
    // filled in.
    if (!words || lines.some(({ result_analysis }) => !result_analysis))
      return void VekApiUI.showToast('总结内容或结果分析不能为空');
    await sumUp('plan', words, { data: JSON.stringify(lines) });
  },
});
