import { $, bindNumber, Brel, Dates, definePage, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, draw, failureBlock, money, number, oneAtATime, readFirst, request, rowsOf, save, text, today, worded } from 'kit';
import { between, depot_id } from '../../_store';

const { type, info, curdate, allTarget } = device.page.params;
const isOfClerk = Number(type) === 1;
const clerkId = isOfClerk ? text(info, 'clerk_ids') : '';
const month: string = curdate || text(info, 'beg_date').slice(0, 7);

const service = isOfClerk
  ? worded('keloBrelService.service.clerkIndicator.QueryDepotClerkPlanDetailService', '查询导购指标失败')
  : worded('keloBrelService.service.depotIndicator.QueryDepotIndicatorDaySumService', '获取数据失败');

const planOf = (row: ServerRecord) => String(number(row, 'PLAN_SUMS'));
const fields = (): HTMLInputElement[] => $<HTMLInputElement>('.days .ipt').toArray();

/** Nothing can be saved before the days have loaded. */
let isLoaded = false;

/** Here the targets of a month are typed, day by day, and saved together. Days in the past stay as they are. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.total').text(money(allTarget));
    void page.setselect();
  },

  async readDays(): Promise<RequestResult> {
    const days = await Brel.date.getMonthRange(month);
    if (!days) return { success: false, msg: '', data: undefined };
    return request(service, { ...between(days), ...(isOfClerk && { clerk_id: clerkId }) });
  },

  async setselect() {
    const place = $('.days').empty().addClass('loading');
    const result = await page.readDays();
    place.removeClass('loading');
    if (!result.success) return void place.append(failureBlock('nodata failed', result, page.setselect));
    const rows = rowsOf(result.data).filter((row) => text(row, 'DAY') !== '合计');
    draw('.days', 'row', rows, (row) => {
      const date = Dates.getDate(text(row, 'DAY'))!;
      return { myDate: Dates.format(date, 'MM-dd'), myWeek: Dates.format(date, 'EEE'), plan: planOf(row) };
    });
    for (const field of fields()) {
      const day = dayOf($(field).closest('.row').attr('day'));
      if (day < today()) field.readOnly = true;
      else bindNumber(field, { min: 0, decimal: 2 });
      // Scrolls to today, because the days above can't be changed any more.
      if (day === today()) $(field).closest('.row')[0]!.scrollIntoView();
    }
    if (!rows.length) place.append('<div class="nodata">暂无数据</div>');
    place.on('input', page.getAllTarget);
    page.getAllTarget();
    isLoaded = true;
  },

  getAllTarget() {
    $('.total').text(money(fields().reduce((sum, { value }) => sum + Vek.getFloatValue(value), 0)));
  },

  onRightBtnClick: oneAtATime(async (): Promise<void> => {
    if (!isLoaded) return;
    // The whole month is sent. For a day that the manager hasn't changed, this is the server's present target, which a colleague
    // may have set meanwhile.
    const now = await readFirst(page.readDays, '获取数据失败');
    if (!now) return;
    const plans = new Map(rowsOf(now.data).map((row) => [text(row, 'DAY'), planOf(row)]));
    const entries = fields().map((field) => {
      const planDate = $(field).closest('.row').attr('day')!;
      const planSums = field.value === field.defaultValue ? (plans.get(planDate) ?? field.value) : field.value;
      return { depotId: depot_id, planSums, planDate, clerkId };
    });
    const saved = await save({
      service: `mira-service-mobile/api/mobile/indicator/update/${isOfClerk ? 'clerk' : 'depot'}/indicator`,
      params: { indicList: JSON.stringify(entries) },
      done: '保存成功',
      close: true,
      failed: (reason) => {
        void VekApiUI.alertPop(reason || '保存失败');
        return '';
      },
      repeatable: true,
    });
    if (saved) VekApiUI.sendEvent('refreshDateTarget', {});
  }),

  /** Keeps the window open until the manager has decided whether to save. */
  onKeyBackCall(): boolean {
    void page.leave();
    return false;
  },

  leave: oneAtATime(async () => {
    if (!isLoaded) return device.windows.close();
    const answer = await VekApiUI.popPanelPop({
      showHead: false,
      showClosebtn: false,
      msg: '数据未保存，是否保存？',
      cancelText: '不保存',
      sureText: '保存',
    });
    if (answer) await page.onRightBtnClick();
    else if (answer === false) device.windows.close();
  }),
});
