import { $, Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, money, text } from 'kit';

/** This week, month and year. The week begins on Sunday here. */
const periods: Record<string, () => Dates.DayRange> = {
  0: () => Dates.getCurWeekRange(new Date()),
  1: () => Dates.getCurMonthRange(new Date()),
  2: () => Dates.getCurYearRange(new Date()),
};
const ownDays = '3';
const chosen = () => $('.common-tab.active').attr('val')!;

let sales: List<ServerRecord>;

/** What the store's return plans have sold, by clerk. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    sales = list({
      service: 'keloBrelService.service_plan.FdAnalysisQueryService',
      pageSize: 15,
      query({ size: pagesize }) {
        if (chosen() !== ownDays) page.fillDates();
        const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
        const days = { start_time: $('#begin').text(), end_time: $('#end').text() };
        return { pageindex: 1, pagesize, user_id, depot_id, type: chosen(), ...days, must_sale: 1 };
      },
      fields: (result) => ({
        planned: money(text(result, 'PLAN_SUMS')),
        target: money(text(result, 'PT_SUMS')),
        achieved: money(text(result, 'ACHIEVE_SUMS')),
      }),
    });
  },

  fillDates() {
    const { start, end } = periods[chosen()]!();
    $('#begin').text(start);
    $('#end').text(end);
  },

  /** A period of the user's own begins with the dates of the former period. Nothing is loaded until he picks a date. */
  choosePeriod(type: string) {
    $('.date-types-txt').toggleClass('own', type === ownDays);
    if (type !== ownDays) sales.reload();
  },

  async onDateChoose(_: unknown, day: HTMLElement) {
    const choice = await VekApiUI.showDateChoose({ type: 'date', date: day.textContent! });
    if (!choice) return;
    day.textContent = choice.date;
    sales.reload();
  },
});
