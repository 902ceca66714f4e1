/*
 * Lists how far targets were reached, under four tabs for day, week, month and year that share one
 * list. The table `periods` gives each tab its service, its label and the page that a row opens.
 * The query stores the chosen tab's entry in `period`, which the labels and toSalesMonth read
 * afterwards.
 */
import { byRole, Dates, definePage, getNumberString, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, number, request, text } from 'kit';
import { depot_id } from '../_store';

interface Period {
  service: string;
  /** The date that the service takes for "all". */
  date: string;
  label(date: string): string;
  page: string;
  title: string;
}

const isOfThisMonth = (day: string) => Dates.isCurMonth(Dates.getDate(day)!, new Date());

const periods: Record<string, Period> = {
  a: {
    service: 'com.kelo.app.service.quota.QueryClerkQuotaService',
    date: 'a',
    // '2025-03-07' reads 07日 during March 2025 and 03-07日 at any other time.
    label: (date) => `${isOfThisMonth(date) ? date.slice(8, 10) : date.slice(5, 10)}日`,
    page: 'sales_day',
    title: '日指标明细',
  },
  b: {
    service: 'com.kelo.app.service.quota.QueryClerkQuotaWeekService2',
    date: 'a',
    // Cuts by position: '10 03-03~03-09' gives 第10周(03.03~03.09). The characters at 2 and 8 are
    // skipped, whatever they are.
    label: (date) => `第${date.slice(0, 2)}周(${date.slice(3, 8)}~${date.slice(9, 14)})`.replaceAll('-', '.'),
    page: 'sales_week',
    title: '周指标明细',
  },
  c: {
    service: 'com.kelo.app.service.quota.QueryClerkQuotaMonthService3',
    date: 'a',
    label: (date) => `${date}月`,
    page: 'sales_month',
    title: '月指标明细',
  },
  d: {
    service: 'keloBrelService.quota.QueryClerkQuotaYearService',
    date: '0',
    label: (date) => `${date}年`,
    page: 'sales_year',
    title: '年目标明细',
  },
};

const { USERID: user_id } = VekApi.getLoginUser();
let period = periods.a!;

/** How far targets were reached: a store's manager sees the store's, everybody else his own. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!user_id) return void VekApiUI.showToast('获取导购编号失败', 3000);
    list({
      // Takes `tab` out of the parameters, so the service gets its `date` and a role_id of 1 for a
      // manager or 0 for others instead.
      service({ tab, ...params }) {
        const { service, date } = periods[tab]!;
        return byRole((isManager) => request(service, { ...params, date, role_id: Number(isManager) }));
      },
      tabs: { 日: 'a', 周: 'b', 月: 'c', 年: 'd' },
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, tab }) => {
        // Must be set before rows are drawn, or they would be labelled and opened as the former
        // tab's.
        period = periods[tab]!;
        return { pageindex, pagesize, user_id, depot_id, tab };
      },
      // An empty percentage shows no rate, and exactly 100 gets neither colour.
      fields: (row) => ({
        period: period.label(text(row, 'date')),
        target: getNumberString(number(row, 'plan_sums'), '元'),
        sold: getNumberString(number(row, 'bill_ssum'), '元'),
        rate: text(row, 'percents') && `${number(row, 'percents')}%`,
        look: number(row, 'percents') > 100 ? 'text-success' : number(row, 'percents') < 100 ? 'text-accent' : '',
      }),
    });
  },

  // The year page gets just the first four characters of the date; the other pages get it whole.
  toSalesMonth(row: ServerRecord) {
    const date = text(row, 'date');
    const params = {
      title: period.title,
      content: `html/${period.page}`,
      date: period.page === 'sales_year' ? date.slice(0, 4) : date,
    };
    VekApiUI.openWindow('base', period.page, params);
  },
});
