import { $, definePage, onVekOpClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, type List, list, number, oneAtATime, request, rowsOf, text } from 'kit';

const { USERID: user_id } = VekApi.getLoginUser();

/** The plan whose collocations are listed; empty for all plans. */
let plan_id = String(number(device.page.params, 'filter_condition', 0) || '');
let outfits: List<ServerRecord>;

/** Head office's collocations, from which one is chosen. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    outfits = list({
      service: 'keloBrelService.service.comment.CollocationringPlanaddQueryService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, search: content }) => ({ pageindex, pagesize, plan_id, user_id, content }),
      fields: (outfit) => ({ mark: { '': '', 0: '', 1: 'success' }[text(outfit, 'type')] ?? 'danger' }),
    });
  },

  doSearch() {
    const box = $<HTMLInputElement>('.ipt');
    box.val(box.val()!.trim().toUpperCase());
    box[0]!.dispatchEvent(new Event('input', { bubbles: true }));
    outfits.reload();
  },

  /** Loads the plans when the filter panel opens, unless they are there already. */
  loadPlans: oneAtATime(async (): Promise<void> => {
    if (!$('.slide-ico').hasClass('dw') || $('.plans > .vek-op').length) return;
    const params = { pageindex: 1, pagesize: 30, state: 1, time: 0, idOrName: '' };
    const { success, msg, data } = await request('com.kelo.web.service.comment.QueryColtrPlanService', params);
    if (!success)
      return void $('.plans')
        .empty()
        .append(failureBlock('load-more', { msg: msg || '加载筛选项列表失败' }, page.loadPlans));
    draw('.plans', 'plan', [{ ID: '', NAME: '全部' }, ...rowsOf(data)])
      .children(`[val="${plan_id}"]`)
      .addClass('checked');
  }),

  choosePlan(plan: ServerRecord, chip: HTMLElement) {
    onVekOpClick(chip);
    plan_id = text(plan, 'ID');
    $('.slide-ico.dw').trigger('click');
    page.doSearch();
  },

  choose(outfit: ServerRecord) {
    const [id, name, content] = ['id', 'name', 'content'].map((field) => text(outfit, field));
    VekApiUI.answer({ plan_id: text(outfit, 'plan_id'), plan_name: name, id, content });
    device.windows.close();
  },
});
