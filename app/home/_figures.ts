import { $, Dates, definePage, Vek, VekApi, VekApiUI, type RequestResult, type ServerRecord } from 'core';
import { drawPart } from './_parts';
import { askRole } from './_user';

/** What the server calls a period, and the page that tells more about it. */
export interface Period {
  dateType: string;
  page: string;
  title: string;
  /** The current one, as that page names it. */
  date(today: Date): string;
}

const dateAs = (pattern: string) => (today: Date) => Dates.format(today, pattern);

/** As "05(01.29~02.04)". */
function weekOf(today: Date): string {
  const { start, end, weekNum } = Dates.getCurWeekRange(today, true);
  const [first, last] = [start, end].map((day) => day.slice(5).replace('-', '.'));
  return `${String(weekNum).padStart(2, '0')}(${first}~${last})`;
}

const periods: Record<string, Period> = {
  今日: { dateType: '1', page: 'sales_day', title: '日目标明细', date: dateAs('yyyy-MM-dd') },
  本周: { dateType: '2', page: 'sales_week', title: '周目标明细', date: weekOf },
  本月: { dateType: '3', page: 'sales_month', title: '月目标明细', date: dateAs('yyyy-MM') },
  本年: { dateType: '5', page: 'sales_year', title: '年目标明细', date: dateAs('yyyy') },
};

let period = '今日';
/** Whose sales: "0" the clerk's own, "1" the store's. */
let view = '';
/** Who made this choice. */
let chooser: string | undefined;
let latest = 0;

/** The sales against their target, for who works in a store. */
export const figures = definePage({
  async loadFigures() {
    const { USERTYPE, USERID } = VekApi.getLoginUser();
    const isShown = String(USERTYPE) === '2';
    $('[part="figures"]').toggleClass('dn', !isShown);
    if (!isShown) return;
    const load = ++latest;
    if (chooser !== USERID) {
      // A manager answers for the store, and hardly sells himself.
      const { isManager } = await askRole();
      if (load !== latest) return;
      view = isManager ? '1' : '0';
      chooser = USERID;
    }
    for (const choice of $('[part="figures"] [val]').toArray()) {
      choice.classList.toggle('active', [view, period].includes(choice.getAttribute('val')!));
    }
    const result = await figures.askFigures(view, figures.currentPeriod().dateType);
    // The answer to an earlier choice comes too late.
    if (load === latest) figures.drawFigures(result);
  },

  askFigures(role_id: string, date_type: string): Promise<RequestResult> {
    const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    return VekApi.invoke('com.kelo.app.service.quota.QueryClerkQuotaSumService', {
      role_id, depot_id, user_id, date: 1, date_type, department_id: depot_id,
      ...(date_type === '5' && { year: Dates.format(new Date(), 'yyyy') }),
    });
  },

  drawFigures({ success, data }: RequestResult) {
    const rows: ServerRecord[] = success ? [data || []].flat() : [];
    const notice = { text: success ? '暂无数据' : '没有读到业绩', failed: !success };
    if (rows.length) drawPart('sales', rows, figures.figureOf);
    else drawPart('sales', [notice], undefined, VekApiUI.getTemplateByID('no-sales'));
    $('[part="sales"]').removeClass('stale');
  },

  /** What the template shows besides the row's own fields. */
  figureOf(row: ServerRecord): ServerRecord {
    const read = (name: string) => Vek.getVal(row, name, '1');
    const [sold, target, percent, rate] = ['bill_ssum', 'plan_sums', 'percents', 'tb_rate'].map((name) => Vek.getFloatValue(read(name)));
    const missing = target! - sold!;
    return {
      period,
      percent,
      sold: figures.money(read('bill_ssum')),
      target: figures.money(read('plan_sums')),
      gap: figures.money(Math.abs(missing)),
      gap_name: missing > 0 ? '还差' : '超出',
      state: percent! >= 100 ? 'done' : '',
      rate: Math.abs(rate!).toFixed(2),
      trend: ['down', '', 'up'][Math.sign(rate!) + 1],
    };
  },

  money: (value: unknown): string => Vek.getThousandString(value),

  choosePeriod(_: unknown, choice: HTMLElement) {
    period = choice.getAttribute('val')!;
    figures.changeChoice();
  },

  chooseView(_: unknown, choice: HTMLElement) {
    view = choice.getAttribute('val')!;
    chooser = VekApi.getLoginUser().USERID;
    figures.changeChoice();
  },

  changeChoice() {
    // The numbers on the screen belong to the former choice.
    $('[part="sales"]').addClass('stale');
    void figures.loadFigures();
  },

  currentPeriod: () => periods[period]!,

  openFigures() {
    figures.openPeriod(figures.currentPeriod(), view);
  },

  openPeriod({ page, title, date }: Period, role_id: string) {
    VekApiUI.openWindow('base', page, { title, content: `html/${page}`, date: date(new Date()), role_id });
  },
});
