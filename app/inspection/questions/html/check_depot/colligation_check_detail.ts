/*
 * Shows what was found in one store, either for one inspected item or by one plan, and lets the
 * user open, delete or add to it. The parameters decide once, at load, which of the two it is, and
 * that choice sets the headings, the query and what the header's button opens. `ready` has to come
 * first, because it assigns the list that is asked again after a deletion or an addition.
 */
import { $, Brel, definePage, html, VekApi, VekApiUI } from 'core';
import { dayOf, flag, Header, list, type List, number, text } from 'kit';
import { deleteRecord, type InspectionHistoryRecord, isReport, openRecord, stateTag } from '../../../shared/records';
import { plainName } from '../../../shared/stores';
import { reportQuestion } from '../../_questions';

const { params } = device.page;
const { info, depot_info } = params;
const [ch_item_id, plan_id, department_id] = ['ch_item_id', 'plan_id', 'department_id'].map((name) => text(params, name));
/**
 * An empty text gives 0 and other text NaN. Neither is above 0, so the page then counts as one for
 * an item.
 */
const isPlan = Number(plan_id) > 0;
const any = '-2';

let records: List<InspectionHistoryRecord>;

/**
 * An inspector can delete her own records as long as the store has done nothing about them. For other records the server decides.
 */
function canDelete(record: InspectionHistoryRecord): boolean {
  const state = text(record, 'STATE_VALUE');
  // An own report in state 待整改 with rech_count "1" can't be deleted, but one with "0" or "2" can.
  // For a problem the count plays no part.
  const isBegun = isReport(record) && text(record, 'rech_count') === '1';
  const isOwn = text(record, 'USER_ID') === String(VekApi.getLoginUser().USERID);
  const isOpen = state === '无需整改' || (state === '待整改' && !isBegun);
  return (isOwn && isOpen) || flag(record, 'DELETABLE');
}

function titleOf(record: InspectionHistoryRecord) {
  if (!isReport(record)) return `问题描述：${text(record, 'REMARK')}`;
  const [score, full, rate] = ['SCORE', 'TOTAL_SCORE', 'SCORE_RATE'].map((name) => number(record, name));
  return html`<span>巡店结果：${score}/${full}分，</span><span>得分率${rate}%</span>`;
}

/** What was found in a store for one item, or by one plan. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // Needs a store, and a plan or an item. Otherwise the page stops here, before the list sends
    // its query.
    if (!(Number(department_id) > 0) || !(isPlan || Number(ch_item_id) > 0)) return void page.refuse();
    Header.showAdder(isPlan ? '添加报告' : '问题反馈');
    $('.store-name').text(plainName(depot_info));
    $('.subject').text(isPlan ? `巡店计划：${text(info, 'TITLE')}` : `巡店项目：${text(info, 'NAME')}`);
    records = list({
      service: Brel.checkDepot.getHistory,
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({
        pageIndex,
        pageSize,
        beg_date: any,
        end_date: any,
        state_value: any,
        department_id,
        ch_item_id: ch_item_id || any,
        plan_id: plan_id || any,
        if_all: isPlan ? 1 : 2,
      }),
      fields: (record) => ({
        title: titleOf(record),
        state: stateTag(text(record, 'STATE_VALUE')),
        day: dayOf(text(record, 'CHECK_DATE')),
        canDelete: canDelete(record),
      }),
    });
  },

  async refuse() {
    await VekApiUI.alertPop({ msg: '获取巡店类型失败', sureText: '返回' });
    device.windows.close();
  },

  openRecord,

  async deleteRecord(record: InspectionHistoryRecord) {
    // The inner call reaches the imported function, because a method's own name isn't in scope in
    // its body.
    if (await deleteRecord(record, '删除')) records.refresh();
  },

  onRightBtnClick() {
    if (isPlan) page.addReport();
    else reportQuestion({ ch_item_id, department_id, info, rightBtnText: '反馈历史' }, records.reload);
  },

  addReport() {
    const params = { title: '巡店内容', content: 'html/check_depot/check_plan_items', plan_id, depot_info, department_id };
    const question = { url: 'base', name: 'check_plan_items', inWindow: true, eventName: 'onCreatePlanCheckReport', params };
    void VekApiUI.ask(question, records.reload);
  },
});
