import { definePage, type ServerRecord, VekApiUI } from 'core';
import { type List, request, rowsOf } from 'kit';
import { listPlans, openPage } from '../../_list';
import { addTo, member, plans } from '../../_plans';

let found: List<ServerRecord>;

/** A member's touch plans: the touching gestures that the store has made for her or has planned. */
export const page = definePage({
  ready() {
    found = listPlans('TouchPlanQueryService');
  },

  /** Pages that have changed a plan call this. */
  getPageDatas: () => found.reload(),

  /** A touch plan needs a return plan that is approved and not yet carried out. */
  async checkCanAddPlan(add: () => unknown): Promise<unknown> {
    VekApiUI.loader.show();
    const service = `${plans}.ReturnUnExecutePlanIdQueryService`;
    const { success, unanswered, msg, data } = await request(service, { vip_id: member.vip_id });
    if (success && rowsOf(data).length) return add();
    return void VekApiUI.showToast(unanswered ? msg || '查询数据失败' : '当前会员暂无返单计划或者返单计划未审批');
  },

  toAddPlan: addTo('insert', (): unknown =>
    page.checkCanAddPlan(() => openPage('add_plan', '添加感动计划', 'html/vip/addinsert')),
  ),
  openPlan: (plan: ServerRecord) => openPage('edit_insert', '编辑感动计划', 'html/vip/editinsert', plan),
});
