import { $, Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { createFilterGroup, type FilterAnswer, FilterParts, list, type List, money, number, onPull, text } from 'kit';
import { takeSearchText } from '../../../../../goods/shared/searchBox';

const dates = ({ start, end }: Dates.DayRange) => `${start},${end}`;

const items = () => ({
  今日: FilterParts.lastDays(0),
  本周: dates(Dates.getCurWeekRange(new Date(), true)),
  本月: dates(Dates.getCurMonthRange(new Date())),
  本年: dates(Dates.getCurYearRange(new Date())),
  自定义: FilterParts.ownPeriod,
});

let groups: ReturnType<typeof createFilterGroup>[] = [];
let plans: List<ServerRecord> | undefined;
/** The days of the last search. If the user changes them in the panel, the change counts from the next search on. */
let asked: ReturnType<typeof chosenDates>;

/** The days that are chosen in the panel. Without a choice there is no such parameter. */
function chosenDates() {
  const answer: FilterAnswer = {};
  for (const group of groups) group.write(answer);
  const { billset_beg: billset_begdate, billset_end: billset_enddate, plan_beg: begdate, plan_end: enddate } = answer;
  return { ...(billset_begdate && { billset_begdate, billset_enddate }), ...(begdate && { begdate, enddate }) };
}

/** The results of each return plan. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onPull(() => page.doSearch());
    groups = Object.entries({ billset: '销售日期', plan: '计划日期' }).map(([code, name]) =>
      createFilterGroup({ code, name, type: 'range', items: items() }, {}, { isOpen: true }),
    );
    $('.groups').append(groups.map(({ element }) => element));
  },

  doSearch(key?: string) {
    $('.slide-ico.dw').trigger('click');
    takeSearchText(key, { inCapitals: true });
    asked = chosenDates();
    if (plans) return plans.reload();
    plans = list({
      service: 'Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_SinglePlanaAnalysed',
      pageSize: 10,
      query: ({ page: number, size: pageSize, search: search_name }) => ({
        department_id: VekApi.getLoginUser().DEPARTID,
        pageIndex: number - 1,
        pageSize,
        search_name,
        ...asked,
      }),
      fields: (plan) => ({
        planned: money(text(plan, 'PLAN_SUMS')),
        target: money(text(plan, 'PT_SUMS')),
        spent: money(text(plan, 'BILL_SSUM')),
        achieved: money(text(plan, 'ACHIEVE_SUMS')),
        returned: money(text(plan, 'TH_SSUMS')),
        // Without a sale there is no discount to show.
        billRate: number(plan, 'BILL_RATE') || '-',
        planRate: number(plan, 'PLAN_RATE') || '-',
      }),
    });
  },

  doStyleFilter: () => page.doSearch(),

  toPlan(plan: ServerRecord) {
    const plan_id = text(plan, 'PLAN_ID');
    if (!plan_id) return;
    VekApiUI.openWindow('base', 'order_plan', { title: '返单计划详情', content: 'html/vip/vip_order_plan', plan_id });
  },
});
