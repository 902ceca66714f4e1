import { $, definePage, html, type RequestResult, Vek, VekApiUI } from 'core';
import { covered, failureBlock, Header, number, oneAtATime, onDoubt, rowsOf, save, text } from 'kit';
import { drawPlanItems, figuresOf, isScored, type PlanItem, type PlanItemGroup } from '../../../shared/planItems';
import { plainName } from '../../../shared/stores';
import { createItemForm, type ItemForm } from '../../_itemForm';
import { keptEntries } from '../../_keptEntries';
import { createReportFooter } from '../../_reportFooter';
import { loadVisit, openClock, type PlanContent, type ReportSummary, showTimes } from '../../_visit';

const { info, depot_info, plan_id, department_id } = device.page.params;
const footer = createReportFooter(() => page.getPlanItems());

/** The report as the server knows it; undefined until it has loaded. */
let report: ReportSummary | undefined;
let forms: ItemForm[] = [];
/** The plan's groups, each with the forms of its items. */
let groups: { group: PlanItemGroup; forms: ItemForm[] }[] = [];
/**
 * The item that the inspector opened last, and for each item whether it showed more than its score. After a reload the items look
 * the same again.
 */
let opened = '';
const othersShown = new Map<string, boolean>();
/** Count the requests for the whole visit, and those for its times alone. Answers to earlier requests are ignored. */
let loads = 0;
let refreshes = 0;
/** While the visit is made ready to be stored, it is read once at the end, and not after each rating that fails again. */
let isPreparing = false;

/** Rounds away the errors of binary fractions. */
const sum = (numbers: number[]) => Vek.getFloatValue(numbers.reduce((total, one) => total + one, 0));
const scoreOf = (rated: ItemForm[]) => sum(rated.map((form) => form.score()));
const countOf = (rated: ItemForm[]) => rated.filter((form) => form.isEvaluated()).length;

const idOf = (item: PlanItem) => text(item, 'PLAN_DETAIL_ID');
const itemsIn = (found: PlanItemGroup[]): PlanItem[] => found.flatMap((group) => rowsOf(group.result_data));

/** The items and their possible scores, as a text to compare: head office may change the plan while a visit goes on. */
const planIn = (found: PlanItemGroup[]): string =>
  itemsIn(found)
    .map((item) => [idOf(item), text(item, 'TOTAL_SCORE'), text(item, 'INTERVAL_SCORE')])
    .join();

/** The points that the server has for these items, as far as they count for the report. */
const pointsIn = (found: PlanItemGroup[]) => itemsIn(found).map((item) => (isScored(item) ? number(item, 'SCORE') : 0));

/** Adds the figures up here, because reading the whole visit again after each rating would take too long. */
function showFigures(): void {
  $('.count').html(html`检查项：<b>${countOf(forms)}</b>/${text(report, 'total_plan_num')}项`);
  $('.points').html(html`巡店结果：<b>${scoreOf(forms)}</b>/${text(report, 'total_sum_score')}分`);
  $('.ch-figures').each((at, place) => {
    const { group, forms: own } = groups[at]!;
    $(place).html(html`${figuresOf({ ...group, checked_num: countOf(own), checked_score: scoreOf(own) })}`);
  });
  // Only failed items that cost points are reason for a task.
  footer.offerTask(forms.some((form) => form.hasFailed() && form.isScored()));
}

/** Here an inspector rates a store by a plan. Each change is saved at once, and the report ends the visit. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    Header.setButton({ rightBtnText: '巡店历史' });
    const tel = text(depot_info, 'DEPARTMENT_TEL');
    $('.store-name').text(plainName(depot_info));
    $('.store-phone').text(tel && `（${tel}）`);
    $('.plan-name').text(`巡店计划：${text(info, 'TITLE')}`);
    VekApiUI.addEventCallback('onRefreshCheckPlanInfo', page.refreshBotttom);
    onDoubt(() => isPreparing || page.refreshBotttom());
    void page.getPlanItems();
  },

  async getPlanItems(): Promise<void> {
    const turn = ++loads;
    // Text that is still being typed is saved first, so that it comes back with the visit.
    (document.activeElement as HTMLElement).blur();
    const { content, success, msg } = await covered(page.settled().then(loadVisit));
    if (turn !== loads || footer.wasStored(content?.report)) return;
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
      const options = { report_id, type_name: text(group, 'type_name'), saveEnded: showFigures };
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

  /**
   * Reads the visit anew for its times, and leaves the items as the inspector has them. Undefined when the visit can't be read,
   * is over, or has another plan by now.
   */
  async refreshBotttom(): Promise<PlanContent | undefined> {
    const [turn, load] = [++refreshes, loads];
    const { content, msg } = await loadVisit();
    if (load !== loads) return undefined;
    if (!content) return void VekApiUI.showToast(msg || '查询数据失败');
    if (footer.wasStored(content.report)) return undefined;
    const isOver = text(content.report, 'report_id') !== text(report, 'report_id');
    // With the old plan some items could no longer be saved.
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
  settled: () => Promise.all(forms.map((form) => form.settled())),

  /**
   * Saves what could not be saved before. What fails again stays on the phone. Answers whether the server has the same points as
   * this page.
   */
  async saveUnsaved(isDraft: boolean): Promise<boolean> {
    const tried = forms;
    // All at once: on a dead line the inspector would have to wait for each of them.
    await Promise.all(tried.map((form) => form.saveUnsaved()));
    // If something is missing for a report, the footer says so.
    const isMissing = !isDraft && !tried.every((form) => form.isEvaluated());
    if (isMissing && !tried.some((form) => form.isUnsaved())) return true;
    const content = await page.refreshBotttom();
    if (isMissing && forms === tried) return true;
    if (!content) return false;
    const points = pointsIn(content.groups);
    if (forms.every((form, at) => form.score() === points[at])) return true;
    // A save that seemed lost has arrived late, or the visit was also rated elsewhere.
    await page.getPlanItems();
    void VekApiUI.showToast('有评分已更新，请核对后再提交');
    return false;
  },

  saveDraft: oneAtATime((): Promise<void> => page.store('0')),
  createReport: oneAtATime((): Promise<void> => page.store('1')),

  async store(state: '0' | '1'): Promise<void> {
    // A tap on a button leaves the keyboard open, and the typed text unsaved.
    (document.activeElement as HTMLElement).blur();
    isPreparing = true;
    const isReady = await covered(page.saveUnsaved(state === '0'));
    isPreparing = false;
    if (!isReady) return;
    await footer.store(
      {
        report_id: text(report, 'report_id'),
        in_date: text(report, 'in_date'),
        out_date: text(report, 'out_date'),
        total_score: sum(forms.map(({ fullScore }) => fullScore)),
        score: scoreOf(forms),
        showUnchecked: forms.find((form) => !form.isRated())?.reveal,
        showUnsaved: forms.find((form) => form.isUnsaved())?.reveal,
        hasFailures: forms.some((form) => form.hasFailed()),
      },
      state,
    );
  },

  /** Deletes everything that was saved for the visit. What is still on its way is waited for, so that it is deleted too. */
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
    if (cleared) keptEntries(report_id).clear();
    return cleared;
  },

  cancalPlan: oneAtATime(async () => {
    if (!(await VekApiUI.confirmPop({ msg: '确定要取消巡店吗？', showHead: false, cancelText: '再想想' }))) return;
    if (await page.clear('取消巡店成功')) await page.getPlanItems();
  }),

  /**
   * Keeps the window open until the inspector has decided what becomes of the visit. Without a report there is nothing to decide,
   * and without a connection nothing can be done: the phone keeps every rating.
   */
  onKeyBackCall(): boolean {
    const mayLeave = !report || device.facts.connection() === 'none';
    // Text that is still being typed is kept, too.
    if (mayLeave) (document.activeElement as HTMLElement).blur();
    else void page.leave();
    return mayLeave;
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

  /** Everything that was saved is lost for good, so one tap isn't enough. */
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
