import { $, Brel, definePage, html, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, flag, Header, list, type List, number, save, text } from 'kit';
import { openQuestion, openReport, stateTag } from '../../../shared/records';
import { patrolService, reportQuestion } from '../../_questions';

/** A plan's report, or a question that was raised without a plan. */
type InspectionHistoryRecord = ServerRecord;

const { params } = device.page;
const { info, depot_info } = params;
const [ch_item_id, plan_id, department_id] = ['ch_item_id', 'plan_id', 'department_id'].map((name) => text(params, name));
const isPlan = Number(plan_id) > 0;
const any = '-2';

let records: List<InspectionHistoryRecord>;

const isReport = (record: InspectionHistoryRecord) => Boolean(text(record, 'REPORT_ID'));

/** One's own records can go as long as the store has done nothing about them; for others the server decides. */
function canDelete(record: InspectionHistoryRecord): boolean {
  const state = text(record, 'STATE_VALUE');
  const isBegun = isReport(record) && text(record, 'rech_count') === '1';
  const isOwn = text(record, 'USER_ID') === String(VekApi.getLoginUser().USERID);
  const isOpen = state === '无需整改' || (state === '待整改' && !isBegun);
  return (isOwn && isOpen) || flag(record, 'DELETABLE');
}

function titleOf(record: InspectionHistoryRecord) {
  if (!isReport(record)) return `问题描述：${text(record, 'REMARK')}`;
  const [score, full, rate] = ['SCORE', 'TOTAL_SCORE', 'SCORE_RATE'].map((name) => number(record, name));
  return html`巡店结果：${score}/${full}分，得分率${rate}%`;
}

/** What was found in a store at one item, or by one plan. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!(Number(department_id) > 0) || !(isPlan || Number(ch_item_id) > 0)) return void page.refuse();
    Header.setButton({ rightBtnText: isPlan ? '添加报告' : '问题反馈' });
    const code = `(${text(depot_info, 'DEPARTMENT_USER_ID')})`;
    $('.store-name').text(text(depot_info, 'DEPARTMENT_NAME').replaceAll(code, ''));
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

  openRecord(record: InspectionHistoryRecord) {
    if (isReport(record)) openReport(text(record, 'REPORT_ID'));
    else if (text(record, 'QUESTION_ID')) openQuestion(record, text(params, 'query_type'));
  },

  async deleteRecord(record: InspectionHistoryRecord) {
    const [delete_type, name] = isReport(record) ? ['1', '巡店报告'] : ['2', '问题反馈'];
    if (!(await VekApiUI.confirmPop({ msg: `确定删除该${name}?`, sureText: '删除' }))) return;
    const ids = { report_id: text(record, 'REPORT_ID'), question_id: isReport(record) ? '' : text(record, 'QUESTION_ID') };
    const service = `${patrolService}.DeletePatrolHistoryService`;
    if (await save({ service, params: { delete_type, ...ids }, failed: () => '删除失败' })) records.reload();
  },

  async onRightBtnClick() {
    if (isPlan ? await page.addReport() : await reportQuestion({ ch_item_id, department_id, info, rightBtnText: '反馈历史' }))
      records.reload();
  },

  async addReport(): Promise<boolean> {
    const answer = await VekApiUI.ask({
      url: 'base',
      name: 'check_plan_items',
      inWindow: true,
      eventName: 'onCreatePlanCheckReport',
      params: { title: '巡店内容', content: 'html/check_depot/check_plan_items', plan_id, depot_info, department_id },
    });
    return answer !== undefined;
  },
});
