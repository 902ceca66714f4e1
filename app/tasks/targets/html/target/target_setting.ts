import { $, bindNumber, Brel, Dates, definePage, Vek, VekApiUI } from 'core';
import { dayOf, draw, failureBlock, money, number, oneAtATime, request, rowsOf, save, text, today, worded } from 'kit';
import { between, depot_id } from '../../_store';

const { type, info, curdate, allTarget } = device.page.params;
const isOfClerk = Number(type) === 1;
const clerkId = isOfClerk ? text(info, 'clerk_ids') : '';
const month: string = curdate || text(info, 'beg_date').slice(0, 7);

const service = isOfClerk
  ? worded('keloBrelService.service.clerkIndicator.QueryDepotClerkPlanDetailService', '查询导购指标失败')
  : worded('keloBrelService.service.depotIndicator.QueryDepotIndicatorDaySumService', '获取数据失败');

const fields = (): HTMLInputElement[] => $<HTMLInputElement>('.days .ipt').toArray();

/** Before the days are there, nothing can be saved. */
let isLoaded = false;

/** The month's targets, day by day, to be typed; what was changed is saved together. Days that have gone stay as they are. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.total').text(money(allTarget));
    void page.setselect();
  },

  async setselect() {
    const place = $('.days').empty().addClass('loading');
    const days = await Brel.date.getMonthRange(month);
    const result = days
      ? await request(service, { ...between(days), ...(isOfClerk && { clerk_id: clerkId }) })
      : { success: false, msg: '', data: undefined };
    place.removeClass('loading');
    if (!result.success) return void place.append(failureBlock('nodata failed', result, page.setselect));
    const rows = rowsOf(result.data).filter((row) => text(row, 'DAY') !== '合计');
    draw('.days', 'row', rows, (row) => {
      const date = Dates.getDate(text(row, 'DAY'))!;
      return { myDate: Dates.format(date, 'MM-dd'), myWeek: Dates.format(date, 'EEE'), plan: String(number(row, 'PLAN_SUMS')) };
    });
    for (const field of fields()) {
      const day = dayOf($(field).closest('.row').attr('day'));
      if (day < today()) field.readOnly = true;
      else bindNumber(field, { min: 0, decimal: 2 });
      // What has gone lies above: nobody scrolls past it to what can still be changed.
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

  async onRightBtnClick(): Promise<void> {
    if (!isLoaded) return;
    // A colleague may have changed other days since these were read.
    const changed = fields().filter(({ value, defaultValue }) => value !== defaultValue);
    const entries = changed.map((field) => ({
      depotId: depot_id,
      planSums: field.value,
      planDate: $(field).closest('.row').attr('day'),
      clerkId,
    }));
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
  },

  /** Answers false: the window stays until the person has decided. */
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
