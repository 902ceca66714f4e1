import { definePage, getTemplateHtml, type ServerRecord, VekApi, VekApiUI } from 'core';
import { type List, rowsOf } from 'kit';
import { listPlans, openPage } from '../../_list';
import { addTo } from '../../_plans';

let found: List<ServerRecord>;

/** A member's return plans: how the store has brought her back, or is going to. */
export const page = definePage({
  ready() {
    found = listPlans('ReturnPlanClothingImgQueryService', (plan) => ({
      pictures: getTemplateHtml(VekApiUI.getTemplateByID('picture'), rowsOf(VekApi.getVal(plan, 'listimg', '1'))),
    }));
  },

  /** Pages that have changed a plan call this. */
  getPageDatas: () => found.reload(),
  toAddPlan: addTo('plan', () => openPage('add_plan', '添加返单计划', 'html/vip/addplan')),
  openPlan: (plan: ServerRecord) => openPage('edit_plan', '编辑返单计划', 'html/vip/editplan', plan),
});
