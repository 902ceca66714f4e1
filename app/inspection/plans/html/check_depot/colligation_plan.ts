import { $, definePage, html, type RequestResult, Vek, VekApiUI } from 'core';
import { failureBlock, Header, number, oneAtATime, onDoubt, recordOf, rowsOf, save, text } from 'kit';
import { drawPlanItems, figuresOf, type PlanItem, type PlanItemGroup, pointsOf } from '../../../shared/planItems';
import { plainName } from '../../../shared/stores';
import { createItemForm, type ItemForm } from '../../_itemForm';
import { createReportFooter } from '../../_reportFooter';
import { loadVisit, openClock, type ReportSummary, showTimes } from '../../_visit';

const { info, depot_info, plan_id, department_id } = device.page.params;
const footer = createReportFooter();

/** As the server knows it; undefined until it does. */
let report: ReportSummary | undefined;
let forms: ItemForm[] = [];
/** What the inspector opened last, and which items showed more than their scores: so they come back after a reload. */
let opened = '';
const othersShown = new Map<string, boolean>();
/** An answer to an earlier question comes too late: all of the visit, or its figures alone. */
let loads = 0;
let refreshes = 0;

const itemsOf = (groups: PlanItemGroup[]) => groups.flatMap((group) => rowsOf(group.result_data));
const sum = (numbers: number[]) => numbers.reduce((total, one) => total + one, 0);

function showFigures(found: ReportSummary): void {
  const figure = (name: string) => text(found, name);
  $('.count').html(html`检查项：<b>${figure('total_checked_num')}</b>/${figure('total_plan_num')}项`);
  $('.points').html(html`巡店结果：<b>${figure('total_checked_score')}</b>/${figure('total_sum_score')}分`);
}

/** A task is for what costs points. */
const offerTask = () => footer.offerTask(forms.some((form) => form.hasFailed() && form.isScored()));

/** An inspector rates a store by a plan. Each change is saved at once; the report ends the visit. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    Header.setButton({ rightBtnText: '巡店历史' });
    const tel = text(depot_info, 'DEPARTMENT_TEL');
    $('.store-name').text(plainName(depot_info));
    $('.plan-name').text(`巡店计划：${text(info, 'TITLE')}${tel && `（${tel}）`}`);
    VekApiUI.addEventCallback('onRefreshCheckPlanInfo', page.refreshBotttom);
    onDoubt(page.refreshBotttom);
    void page.getPlanItems();
  },

  async getPlanItems(): Promise<void> {
    const turn = ++loads;
    VekApiUI.loader.show();
    const { content, success, msg } = await loadVisit().finally(() => VekApiUI.loader.hide(0));
    if (turn !== loads) return;
    report = content?.report;
    for (const form of forms) othersShown.set(form.id, form.areOthersShown());
    forms = [];
    const count = content ? page.drawItems(content.groups) : 0;
    $('.visit-clock').toggleClass('dn', !report);
    $('.report-footer').toggleClass('dn', !count);
    if (!count) {
      const reason = { msg: (!success && msg) || '暂无数据，点击重新获取' };
      $('.items')
        .empty()
        .append(failureBlock('nodata failed', reason, page.getPlanItems));
    }
    if (!report) return;
    showTimes(report);
    showFigures(report);
    offerTask();
  },

  drawItems(groups: PlanItemGroup[]): number {
    const count = drawPlanItems('.items', groups, { item: 'item' });
    const rows = $('.items .ch-type-item');
    const report_id = text(report, 'report_id');
    const saved = () => void page.refreshBotttom();
    forms = groups
      .flatMap((group) => rowsOf(group.result_data).map((item) => ({ item, type_name: text(group, 'type_name') })))
      .map(({ item, type_name }, at) => createItemForm(rows.eq(at), item, { report_id, type_name, saved, settled: offerTask }));
    for (const form of forms) {
      const areShown = othersShown.get(form.id);
      if (areShown !== undefined) form.toggleOthers(areShown);
      if (form.id === opened) void form.toggle();
    }
    return count;
  },

  openItem(item: PlanItem) {
    opened = text(item, 'PLAN_DETAIL_ID');
    void forms.find(({ id }) => id === opened)?.toggle();
  },

  /** Reads back what the server makes of the changes, and leaves the items as the inspector has them. */
  async refreshBotttom(): Promise<void> {
    const [turn, load] = [++refreshes, loads];
    const { content, msg } = await loadVisit();
    if (turn !== refreshes || load !== loads) return;
    if (!content) return void VekApiUI.showToast(msg || '查询数据失败');
    // The former one was handed in.
    if (text(content.report, 'report_id') !== text(report, 'report_id')) return page.getPlanItems();
    report = content.report;
    showTimes(report);
    showFigures(report);
    $('.ch-figures').each((at, place) => void $(place).html(html`${figuresOf(content.groups[at] ?? {})}`));
    const items = new Map(itemsOf(content.groups).map((item) => [text(item, 'PLAN_DETAIL_ID'), item]));
    forms.forEach(({ id }, at) => {
      const item = items.get(id);
      if (item) $('.items .ch-type-item').eq(at).find('.row-line').first().html(pointsOf(item));
    });
  },

  openClock: () => report && openClock(report),

  saveDraft: oneAtATime((): Promise<void> => page.store('0')),
  createReport: oneAtATime((): Promise<void> => page.store('1')),

  async store(state: '0' | '1'): Promise<void> {
    // A tap on a button leaves the keyboard open, and what was typed unsaved.
    (document.activeElement as HTMLElement).blur();
    let isKept = true;
    for (const form of forms) isKept = (await form.keep()) && isKept;
    // A draft would close the page and lose the change.
    if (!report || (state === '0' && !isKept)) return;
    await footer.store(
      {
        report_id: text(report, 'report_id'),
        in_date: text(report, 'in_date'),
        out_date: text(report, 'out_date'),
        total_score: sum(forms.map(({ fullScore }) => fullScore)),
        score: sum(forms.map((form) => form.score())),
        isFinished: forms.every((form) => form.isEvaluated()),
        hasFailures: forms.some((form) => form.hasFailed()),
      },
      state,
    );
  },

  /** Takes back all that was saved, also what is still on its way. */
  async clear(done?: string): Promise<RequestResult | undefined> {
    await Promise.all(forms.map((form) => form.settle()));
    const service = 'mira-service-mobile/api/mobile/checkdepot/delete/report/item';
    return save({
      service,
      params: { report_id: text(report, 'report_id') },
      done,
      repeatable: true,
      lookUp: {
        service: loadVisit,
        found: ({ data }) => !number(Vek.getVal(recordOf(data), 'reportMap', '1'), 'total_checked_num'),
      },
    });
  },

  cancalPlan: oneAtATime(async () => {
    if (!(await VekApiUI.confirmPop({ msg: '确定要取消巡店吗？', showHead: false, cancelText: '再想想' }))) return;
    if (await page.clear('取消巡店成功')) await page.getPlanItems();
  }),

  /** Answers false: the window stays until the inspector has decided. Without a report there is nothing to decide. */
  onKeyBackCall(): boolean {
    if (report) void page.leave();
    return !report;
  },

  leave: oneAtATime(async (): Promise<void> => {
    const isCleared = await VekApiUI.popPanelPop({
      showHead: true,
      showClosebtn: true,
      closeBtnEvent: false,
      msg: '数据未保存，是否返回？',
      cancelText: '暂存草稿',
      sureText: '清空并返回',
    });
    if (isCleared === false) await page.saveDraft();
    if (isCleared && (await page.clear())) device.windows.close();
  }),

  onRightBtnClick() {
    const eventName = 'onCreatePlanCheckReport';
    void VekApiUI.oneEvent(eventName, () => page.getPlanItems());
    const params = { title: '巡店历史', plan_id, depot_info, department_id, eventName };
    VekApiUI.openWindow('base', 'check_plan_items', { content: 'html/check_depot/colligation_plan_history', ...params });
  },
});
