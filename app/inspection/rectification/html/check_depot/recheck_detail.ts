import { $, definePage, recordOf, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { failureBlock, latest, record, request, rowsOf, save, text, worded } from 'kit';
import { openReport } from '../../../shared/records';
import { drawFindings, type PlanItem, Result } from '../../../shared/planItems';
import {
  asker,
  check_type,
  depot_id,
  inspectionService,
  isStore,
  nothingYet,
  ownStore,
  type RectifyTask,
  taskFields,
  taskService,
  TaskState,
} from '../../_task';

const { params } = device.page;
const [report_id, query_type] = [text(params, 'report_id'), text(params, 'query_type')];

let info: RectifyTask | undefined;
/** The result of each item; undefined until the items have loaded. */
let results: string[] | undefined;
let task: ReturnType<typeof record>;
const requestLatest = latest(request);

const query = { ...asker(depot_id), report_id, query_type };

function linkOf(item: PlanItem): string {
  const result = text(item, 'RESULT');
  if (check_type === '1') return result === Result.mended ? '整改记录' : '审核';
  return isStore && result === Result.toMend ? '添加整改记录' : '整改记录';
}

/** Says why the auditor can't pass the task or send it back yet. */
function faultOf(isPass: boolean, found: string[]): string | undefined {
  if (found.includes(Result.inReview)) return isPass ? '存在未审核项，不允许通过整改' : '存在未审核项，不允许驳回';
  if (isPass) return found.every((result) => result === Result.mended) ? undefined : '存在未通过项，不允许通过整改';
  return found.includes(Result.toMend) ? undefined : '不存在未通过项，不允许驳回';
}

/** Says why something can't be done, and scrolls to the first item with this result. */
function tellFault(fault: string, result: string): void {
  void VekApiUI.showToast(fault);
  $(`.items [result="${result}"]`)[0]?.scrollIntoView({ block: 'center' });
}

/** One task: the store mends its items and hands it in, the auditor passes it or sends it back. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    task = record<RectifyTask>({
      service: page.loadTask,
      query,
      row: 'task',
      fields: (found) => ({ ...taskFields(found), scoreName: '报告:' }),
      loaded: page.showTask,
    });
  },

  async loadTask(): Promise<RequestResult> {
    const failure = '获取整改任务信息失败';
    const result = await worded(taskService, failure)(query);
    if (result.success && recordOf(result.data)) return result;
    // If the user pulls the page down without a network, the page keeps what it shows.
    if (result.success || !info) page.showTask(undefined, result);
    const errorMsg = '您访问的内容消失在遥远的外太空了.';
    // If the server hasn't answered, the task may still be there.
    if (!result.unanswered)
      VekApiUI.openWindow('base', 'error', { title: '', content: 'error/error', backIndex: true, errorMsg });
    return { ...result, success: false, msg: result.msg || failure };
  },

  showTask(found: RectifyTask | undefined, { success }: RequestResult) {
    info = found;
    const state = text(info, 'RESULT');
    const canCommit = isStore && state === TaskState.withStore;
    const canJudge = check_type === '1' && state === TaskState.withAuditor;
    $('.for-store').toggleClass('dn', !canCommit);
    $('.for-auditor').toggleClass('dn', !canJudge);
    $('.foot-bar').toggleClass('dn', !canCommit && !canJudge);
    $('.list-title, .items').toggleClass('dn', !success);
    if (success) void page.loadItems();
  },

  async loadItems() {
    results = undefined;
    const place = $('.items').addClass('loading');
    const result = await requestLatest(`${inspectionService}.QueryRectifyTaskDetailListService`, { report_id });
    if (!result) return;
    const items = (group: ServerRecord) => Vek.getVal(group, 'subList', true);
    const groups = result.success ? rowsOf(result.data) : [];
    if (result.success) results = groups.flatMap((group) => rowsOf(items(group))).map((item) => text(item, 'RESULT'));
    const count = drawFindings(place, groups, { items, figures: () => '', link: linkOf, open: page.openRecords });
    if (!result.success) place.append(failureBlock('nodata failed', result, page.loadItems));
    else if (!count) place.append(nothingYet('暂无数据', page.loadItems));
  },

  openTask: () => openReport(report_id, '巡店报告详情'),

  /** Forgets the old results first, so that nobody decides by them. */
  reload() {
    info = results = undefined;
    return task.reload();
  },

  openRecords(item: PlanItem) {
    // Without results the items are being loaded anew, and this one may have changed.
    if (!results) return;
    const result = text(item, 'RESULT');
    const params = {
      title: isStore && result === Result.toMend ? '添加整改内容' : '整改记录',
      content: 'html/check_depot/recheck_record',
      report_id,
      plan_detail_id: text(item, 'PLAN_DETAIL_ID'),
      result,
      check_type,
      item_info: item,
      info,
    };
    const question = { url: 'base', name: 'check_depot_recheck_record', inWindow: true, eventName: 'onAddRecheckRecord', params };
    void VekApiUI.ask(question, page.reload);
  },

  async commit() {
    if (!results) return void VekApiUI.showToast('整改项目尚未加载，请稍后再试');
    if (results.includes(Result.toMend)) return tellFault('尚有项目未添加整改内容，不允许提交', Result.toMend);
    await save({
      service: `${inspectionService}.CommitRectifyReportService`,
      params: { depot_id: ownStore, report_id, query_type },
      confirm: { msg: '是否确定提交', sureText: '提交' },
      done: '提交成功',
      failed: '提交失败',
      close: true,
    });
  },

  pass: () => page.judge('通过'),
  reject: () => page.judge('驳回'),

  async judge(verdict: '通过' | '驳回') {
    const isPass = verdict === '通过';
    const fault = results ? faultOf(isPass, results) : '整改项目尚未加载，请稍后再试';
    if (fault) return tellFault(fault, Result.inReview);
    await save({
      service: `${inspectionService}.CheckRectifyReportService`,
      params: { depot_id, report_id, check_type: isPass ? 1 : 0 },
      confirm: { msg: `是否确定${verdict}`, sureText: verdict },
      done: `${verdict}成功`,
      failed: `${verdict}失败`,
      close: true,
    });
  },
});
