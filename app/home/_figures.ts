import { $, Dates, definePage, isStoreUser, type RequestResult, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { figure, latest, number, oneOrMany, text, today } from 'kit';
import { drawPart } from './_parts';
import { isLoggedIn, viewer } from './_viewer';

interface Period {
  name: string;
  /** The page with the details of the period; `date` names the current period for that page. */
  page: string;
  title: string;
  date(today: Date): string;
}

const dateAs = (pattern: string) => (today: Date) => Dates.format(today, pattern);

/** The current week as "05(01.29~02.04)". */
function weekOf(today: Date): string {
  const { start, end, weekNum } = Dates.getCurWeekRange(today, true);
  const [first, last] = [start, end].map((day) => day.slice(5).replace('-', '.'));
  return `${String(weekNum).padStart(2, '0')}(${first}~${last})`;
}

/** The periods by the server's date types. */
const periods: Record<string, Period> = {
  1: { name: '今日', page: 'sales_day', title: '日目标明细', date: dateAs('yyyy-MM-dd') },
  2: { name: '本周', page: 'sales_week', title: '周目标明细', date: weekOf },
  3: { name: '本月', page: 'sales_month', title: '月目标明细', date: dateAs('yyyy-MM') },
  5: { name: '本年', page: 'sales_year', title: '年目标明细', date: dateAs('yyyy') },
};

const amount = (value: unknown): string => figure(Vek.getFloatValue(value));

/** The sales that are shown: `roleId` is "0" for the clerk's own and "1" for those of the store. */
const view = { roleId: '0', hasAllChannels: false };
const dateType = (): string => VekApiUI._d_chooseDateType ?? '1';

/** The user, the choices and the day that the present numbers belong to. */
let shown = '';

const readFigures = latest(() => figures.askFigures());

/** The sales against their target, for staff of a store. */
export const figures = definePage({
  view,
  dateType,
  hasFigures: (): boolean => isLoggedIn() && isStoreUser(),

  async getSalesInfo() {
    const hasFigures = figures.hasFigures();
    $('[part="figures"]').toggleClass('dn', !hasFigures);
    if (!hasFigures) return;
    $('[date_type]')
      .removeClass('active')
      .filter((_, tab) => tab.getAttribute('date_type') === dateType())
      .addClass('active');
    const wanted = JSON.stringify([viewer(), view, dateType(), today()]);
    $('[part="sales"]').toggleClass('stale', wanted !== shown);
    const result = await readFigures();
    if (!result) return;
    shown = wanted;
    figures.drawFigures(result);
  },

  askFigures(): Promise<RequestResult> {
    const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    // With all channels, "2" stands for the clerk and "3" for the store.
    const role_id = String(Number(view.roleId) + (view.hasAllChannels ? 2 : 0));
    return VekApi.invoke('com.kelo.app.service.quota.QueryClerkQuotaSumService', {
      role_id,
      depot_id,
      user_id,
      date: 1,
      date_type: dateType(),
      department_id: depot_id,
      ...(dateType() === '5' && { year: Dates.format(new Date(), 'yyyy') }),
    });
  },

  drawFigures(result: RequestResult) {
    const { success } = result;
    const rows = success ? oneOrMany(result.data) : [];
    const notice = { text: success ? '暂无数据' : '没有读到业绩', failed: !success };
    if (rows.length) drawPart('sales', rows, figures.figureOf);
    else drawPart('sales', [notice], undefined, VekApiUI.getTemplateByID('no-sales'));
    $('[part="sales"]').removeClass('stale');
  },

  /** The fields of the template that the row lacks. */
  figureOf(row: ServerRecord): ServerRecord {
    const [sold, target, percent, rate] = ['bill_ssum', 'plan_sums', 'percents', 'tb_rate'].map((name) => number(row, name));
    // Without sales last year there is no growth rate.
    const hasRate = text(row, 'tb_rate') !== '';
    return {
      period: periods[dateType()]?.name,
      percent,
      sold: amount(text(row, 'bill_ssum')),
      hasSold: text(row, 'bill_ssum') !== '',
      target: target ? `目标 ${amount(target)}` : '未设目标',
      gap: target ? `${sold < target ? '还差' : '超出'} ${amount(Math.abs(sold - target))}` : '',
      hasTarget: target !== 0,
      state: percent >= 100 ? 'done' : '',
      rate: hasRate ? `${Math.abs(rate).toFixed(2)}%` : '-',
      trend: hasRate ? `trend ${rate > 0 ? 'up' : rate < 0 ? 'down' : ''}` : '',
    };
  },

  onDateTabClick(_: unknown, tab: HTMLElement) {
    VekApiUI._d_chooseDateType = tab.getAttribute('date_type')!;
    void figures.getSalesInfo();
  },

  onStateItemClick(_: unknown, item: HTMLElement) {
    view.roleId = item.getAttribute('val')!;
    $(item).addClass('active').siblings().removeClass('active');
    void figures.getSalesInfo();
  },

  onChannelsClick(_: unknown, choice: HTMLElement) {
    view.hasAllChannels = choice.classList.toggle('checked');
    void figures.getSalesInfo();
  },

  onSaleItemClick() {
    const period = periods[dateType()]!;
    const [page, params] = view.hasAllChannels
      ? ['channel_performance', { roleId: view.roleId, dateType: dateType() }]
      : [period.page, { role_id: view.roleId }];
    VekApiUI.openWindow('base', page, { title: period.title, content: `html/${page}`, date: period.date(new Date()), ...params });
  },
});
