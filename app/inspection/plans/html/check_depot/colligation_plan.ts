import { $, definePage, html, type RequestResult, Vek, VekApiUI } from 'core';
import { covered, failureBlock, Header, number, oneAtATime, onDoubt, rowsOf, save, text } from 'kit';
import { drawPlanItems, figuresOf, isScored, type PlanItem, type PlanItemGroup } from '../../../shared/planItems';
import { plainName } from '../../../shared/stores';
import { createItemForm, type ItemForm } from '../../_itemForm';
import { memoryOf } from '../../_memory';
import { createReportFooter } from '../../_reportFooter';
import { loadVisit, openClock, type PlanContent, type ReportSummary, showTimes } from '../../_visit';

const { info, depot_info, plan_id, department_id } = device.page.params;
const footer = createReportFooter(() => page.getPlanItems());

/** As the server knows it; undefined until it does. */
let report: ReportSummary | undefined;
let forms: ItemForm[] = [];
/** The plan's groups, each with the forms of its items. */
let groups: { group: PlanItemGroup; forms: ItemForm[] }[] = [];
/** What the inspector opened last, and which items showed more than their scores: so they come back after a reload. */
let opened = '';
const othersShown = new Map<string, boolean>();
/** An answer to an earlier question comes too late: all of the visit, or its times alone. */
let loads = 0;
let refreshes = 0;

/** Without the traces of binary fractions. */
const sum = (numbers: number[]) => Vek.getFloatValue(numbers.reduce((total, one) => total + one, 0));
const scoreOf = (rated: ItemForm[]) => sum(rated.map((form) => form.score()));
const countOf = (rated: ItemForm[]) => rated.filter((form) => form.isEvaluated()).length;

const idOf = (item: PlanItem) => text(item, 'PLAN_DETAIL_ID');
const itemsIn = (found: PlanItemGroup[]): PlanItem[] => found.flatMap((group) => rowsOf(group.result_data));

/** What can be rated, and how: head office may change the plan while a visit goes on. */
const planIn = (found: PlanItemGroup[]): string =>
  itemsIn(found)
    .map((item) => [idOf(item), text(item, 'TOTAL_SCORE'), text(item, 'INTERVAL_SCORE')])
    .join();

/** What the server has of these items, as far as it makes the report's score. */
const pointsIn = (found: PlanItemGroup[]) => itemsIn(found).map((item) => (isScored(item) ? number(item, 'SCORE') : 0));

/** Added up here: to read the whole visit back after each rating would take its time. */
function showFigures(): void {
  $('.count').html(html`检查项：<b>${countOf(forms)}</b>/${text(report, 'total_plan_num')}项`);
  $('.points').html(html`巡店结果：<b>${scoreOf(forms)}</b>/${text(report, 'total_sum_score')}分`);
  $('.ch-figures').each((at, place) => {
    const { group, forms: own } = groups[at]!;
    $(place).html(html`${figuresOf({ ...group, checked_num: countOf(own), checked_score: scoreOf(own) })}`);
  });
  // A task is for what costs points.
  footer.offerTask(forms.some((form) => form.hasFailed() && form.isScored()));
}

/** An inspector rates a store by a plan. Each change is saved at once; the report ends the visit. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    Header.setButton({ rightBtnText: '巡店历史' });
    const tel = text(depot_info, 'DEPARTMENT_TEL');
    $('.store-name').text(plainName(depot_info));
    $('.store-phone').text(tel && `（${tel}）`);
    $('.plan-name').text(`巡店计划：${text(info, 'TITLE')}`);
    VekApiUI.addEventCallback('onRefreshCheckPlanInfo', page.refreshBotttom);
    onDoubt(page.refreshBotttom);
    void page.getPlanItems();
  },

  async getPlanItems(): Promise<void> {
    const turn = ++loads;
    // What is being typed or saved comes back with the visit.
    (document.activeElement as HTMLElement).blur();
    const { content, success, msg } = await covered(page.settled().then(loadVisit));
    if (turn !== loads) return;
    report = content?.report;
    for (const form of forms) othersShown.set(form.id, form.areOthersShown());
    [forms, groups] = [[], []];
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
    showFigures();
  },

  drawItems(found: PlanItemGroup[]): number {
    const count = drawPlanItems('.items', found, { item: 'item' });
    const rows = $('.items .ch-type-item').toArray();
    const report_id = text(report, 'report_id');
    groups = found.map((group) => {
      const options = { report_id, type_name: text(group, 'type_name'), settled: showFigures };
      return { group, forms: rowsOf(group.result_data).map((item) => createItemForm($(rows.shift()!), item, options)) };
    });
    forms = groups.flatMap((group) => group.forms);
    for (const form of forms) {
      const areShown = othersShown.get(form.id);
      if (areShown !== undefined) form.toggleOthers(areShown);
      if (form.id === opened) void form.toggle();
    }
    return count;
  },

  openItem(item: PlanItem) {
    opened = idOf(item);
    void forms.find(({ id }) => id === opened)?.toggle();
  },

  /** Reads the visit anew for its times, and leaves the items as the inspector has them. Answers it while it still goes on. */
  async refreshBotttom(): Promise<PlanContent | undefined> {
    const [turn, load] = [++refreshes, loads];
    const { content, msg } = await loadVisit();
    if (load !== loads) return undefined;
    if (!content) return void VekApiUI.showToast(msg || '查询数据失败');
    const isOver = text(content.report, 'report_id') !== text(report, 'report_id');
    // By an old plan some items couldn't be saved any more.
    if (isOver || planIn(content.groups) !== planIn(groups.map(({ group }) => group))) {
      await page.getPlanItems();
      return void VekApiUI.showToast(isOver ? '原巡店报告已提交或删除，请核对巡店记录' : '巡店计划的检查项已更新，请核对');
    }
    if (turn === refreshes) {
      report = content.report;
      showTimes(report);
    }
    return content;
  },

  openClock: () => report && openClock(report),

  /** Ends when no rating is on its way any more. */
  settled: () => Promise.all(forms.map((form) => form.settle())),

  /** Saves what couldn't be saved before. Answers whether the server then has the visit as it stands here. */
  async settle(isDraft: boolean): Promise<boolean> {
    for (const form of forms) {
      if (await form.keep()) continue;
      // Without a network each of the others would have to be waited for too.
      void VekApiUI.showToast('有评分还没有保存，请稍后再试');
      void form.reveal();
      return false;
    }
    // Of a report the footer tells that something is missing.
    if (!isDraft && !forms.every((form) => form.isEvaluated())) return true;
    const content = await page.refreshBotttom();
    if (!content) return false;
    const points = pointsIn(content.groups);
    if (forms.every((form, at) => form.score() === points[at])) return true;
    // A save that had seemed lost arrived late, or the visit was also rated elsewhere.
    await page.getPlanItems();
    void VekApiUI.showToast('有评分已更新，请核对后再提交');
    return false;
  },

  saveDraft: oneAtATime((): Promise<void> => page.store('0')),
  createReport: oneAtATime((): Promise<void> => page.store('1')),

  async store(state: '0' | '1'): Promise<void> {
    // A tap on a button leaves the keyboard open, and what was typed unsaved.
    (document.activeElement as HTMLElement).blur();
    const isReady = await covered(page.settle(state === '0'));
    if (!isReady) return;
    await footer.store(
      {
        report_id: text(report, 'report_id'),
        in_date: text(report, 'in_date'),
        out_date: text(report, 'out_date'),
        total_score: sum(forms.map(({ fullScore }) => fullScore)),
        score: scoreOf(forms),
        showUnchecked: forms.find((form) => !form.isEvaluated())?.reveal,
        hasFailures: forms.some((form) => form.hasFailed()),
      },
      state,
    );
  },

  /** Takes back all that was saved, also what is still on its way. */
  async clear(done?: string): Promise<RequestResult | undefined> {
    await covered(page.settled());
    const service = 'mira-service-mobile/api/mobile/checkdepot/delete/report/item';
    const report_id = text(report, 'report_id');
    const cleared = await save({
      service,
      params: { report_id },
      done,
      repeatable: true,
      unsure(words) {
        void VekApiUI.showToast(words);
        void page.getPlanItems();
      },
    });
    if (cleared) memoryOf(report_id).clear();
    return cleared;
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
    if (isCleared && (await page.mayClear()) && (await page.clear())) device.windows.close();
  }),

  /** All that was saved goes for good, so one tap isn't enough. */
  mayClear: async (): Promise<boolean> =>
    !forms.some((form) => form.isBegun()) ||
    Boolean(
      await VekApiUI.confirmPop({
        msg: '清空后，本次巡店的评分、评价和照片都无法恢复。确定清空吗？',
        cancelText: '再想想',
        sureText: '清空',
      }),
    ),

  onRightBtnClick() {
    const eventName = 'onCreatePlanCheckReport';
    void VekApiUI.oneEvent(eventName, () => page.getPlanItems());
    const params = { title: '巡店历史', plan_id, depot_info, department_id, eventName };
    VekApiUI.openWindow('base', 'check_plan_items', { content: 'html/check_depot/colligation_plan_history', ...params });
  },
});
