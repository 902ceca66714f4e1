import { $, Dates, definePage, mayManage, onSlideIcoClick, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { draw, failureBlock, latest, money, number, recordOf, request, rowsOf, text, worded } from 'kit';
import { createTargetMonth } from '../../_calendar';
import { between, changeSum, depot_id, showEditing } from '../../_store';

const { year, month: monthNumber } = device.page.params;
const ofStore = 'keloBrelService.service.depotIndicator';

/** The target of the shown month; undefined until it has loaded. */
let total: number | undefined;
/** The targets of the clerks in that month, by their ids; undefined while they aren't known. */
let clerkSums: Map<string, number> | undefined;
/** The server's answers about each day. A change may have altered any of them, so a reload forgets them all. */
const answers = new Map<string, RequestResult>();
const readDay = latest(
  async (date: string) => answers.get(date) ?? request('com.kelo.app.service.depotzb.QueryDepotZBService3', { depot_id, date }),
);

const month = createTargetMonth({ ask, onLoaded, onDay: (day) => void showDay(day), chooses: true });

function ask(days: Dates.DayRange): Promise<RequestResult>[] {
  total = undefined;
  $('.total .figure').text('-');
  void showEditing();
  return [
    `${ofStore}.QueryDepotIndicatorDaySumService`,
    `${ofStore}.QueryDepotIndicatorMonthSumService`,
    'keloBrelService.service.clerkIndicator.QueryDepotClerkMonthPlanListService',
  ].map((service) => request(worded(service, '获取数据失败'), between(days)));
}

function onLoaded([, sum, clerks]: RequestResult[]): void {
  total = sum!.success ? number(sum, 'data') : undefined;
  $('.total .figure').text(money(total));
  const sums = rowsOf(clerks!.data).map((clerk) => [text(clerk, 'USER_ID'), number(clerk, 'PLAN_SUMS')] as const);
  clerkSums = clerks!.success ? new Map(sums) : undefined;
  answers.clear();
}

async function showDay(day: string): Promise<void> {
  $('.day-name').text(Dates.format(Dates.getDate(day)!, 'yyyy-MM-dd EEE'));
  $('.slide_par').removeClass('dn');
  if (!answers.has(day)) {
    $('.count, .day-total').empty();
    $('.clerks').empty().addClass('loading');
  }
  const result = await readDay(day);
  if (!result) return;
  if (!result.success) {
    $('.clerks')
      .removeClass('loading')
      .empty()
      .append(failureBlock('nodata failed', result, () => showDay(day)));
    return;
  }
  answers.set(day, result);
  const detail = recordOf(result.data) ?? {};
  const clerks = rowsOf(detail.user_list);
  $('.count').text(`${number(detail, 'usernum')}位导购`);
  $('.day-total').text(`合计:${number(detail, 'sum_sums')}`);
  draw('.clerks', 'clerk', clerks, (clerk) => ({
    day_sums: money(number(clerk, 'plan_sums')),
    month_sums: money(clerkSums && (clerkSums.get(text(clerk, 'user_id')) ?? 0)),
  }));
  if (!clerks.length) $('.clerks').append('<div class="nodata">暂无数据</div>');
}

/** The targets of the user's store in one month. Its manager changes them here. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    for (const event of ['refreshDateTarget', 'onDepotClerkPlanSumChange']) VekApiUI.addEventCallback(event, month.reload);
    void month.show(Dates.getDate(year && monthNumber && `${year}-${monthNumber}`) ?? new Date());
  },

  showAttendUsers: (_record: unknown, head: HTMLElement) => onSlideIcoClick(head),

  async editTotal() {
    const days = month.days();
    if (!days || total === undefined) return;
    const isChanged = await changeSum({
      title: `${Dates.format(month.date(), 'yyyy-MM')}指标`,
      sum: total,
      service: `${ofStore}.UpdateDepotIndicatorByDaysService`,
      params: between(days),
      failed: '更新店铺指标失败',
    });
    // This page gets the event too, and so does the page of the year, which has opened this one.
    if (isChanged) VekApiUI.sendEvent('refreshDateTarget', {});
  },

  editDays() {
    if (total === undefined) return;
    VekApiUI.openWindow('base', 'target_depot_setting', {
      title: '设置指标',
      content: 'html/target/target_setting',
      allTarget: total,
      curdate: Dates.format(month.date(), 'yyyy-MM'),
      type: 0,
      rightBtnText: '保存',
    });
  },

  openClerk: (clerk: ServerRecord) => page.onEditClerkPlanSum(clerk),

  /** Opens the targets of one clerk, or of all. */
  async onEditClerkPlanSum(clerk?: ServerRecord) {
    const isManager = await mayManage();
    const clerk_id = text(clerk, 'user_id');
    const [shownYear, shownMonth] = Dates.format(month.date(), 'yyyy-MM').split('-');
    VekApiUI.openWindow('base', 'target_month_clerk', {
      title: isManager ? '分配导购指标' : '导购指标',
      content: 'html/target/month_clerk',
      editable: isManager,
      ...(clerk_id && { clerk_id, clerk: { ...clerk, month_plan_sums: clerkSums?.get(clerk_id) } }),
      year: shownYear,
      month: shownMonth,
      eventName: 'onDepotClerkPlanSumChange',
    });
  },
});
