import {
  basePage,
  byRole,
  changePage,
  Dates,
  datesOf,
  definePage,
  isStoreUser,
  type MenuItem,
  Vek,
  VekApi,
  VekApiUI,
} from 'core';
import { latest, oneOrMany, text } from 'kit';
import type { figures } from '../_figures';
import { drawPart } from '../_parts';
import { viewer } from '../_viewer';

const base = basePage<typeof figures>();

/** The server grants these panels like menus. The grants belong to `owner`. */
let grants = { owner: '', menus: {} as Record<string, MenuItem> };
const isGranted = (code: string) => isStoreUser() && grants.owner === viewer() && code in grants.menus;

/** The chosen dates, in the form that the analysis pages need. */
function chosenDates() {
  const dateType = base.dateType();
  const { start, end } = datesOf(dateType, true);
  return { dateType, begDate: VekApiUI._d_begdate ?? start, endDate: VekApiUI._d_enddate ?? end };
}

/** Without dates, the days follow from the type. */
export function chooseDates(type: string, begin?: string, end?: string): void {
  const preset = datesOf(type, true);
  Object.assign(VekApiUI, { _d_chooseDateType: type, _d_begdate: begin || preset.start, _d_enddate: end || preset.end });
}

function thisYear() {
  const { start, end } = Dates.getCurYearRange(new Date());
  return { dateType: '5', begDate: start, endDate: end };
}

const periodOf = ({ begDate, endDate }: { begDate?: string; endDate?: string }) => ({
  beg_date: `${begDate} 00:00:00`,
  end_date: `${endDate} 23:59:59`,
});

const readTasks = latest(() => {
  const { USERID: clerk_ids, DEPARTID: depot_ids } = VekApi.getLoginUser();
  return byRole((isManager) =>
    VekApi.invoke('MiraBrelService.Task.QueryTaskCountService', {
      ...periodOf(thisYear()),
      depot_ids,
      ...(!isManager && { clerk_ids }),
    }),
  );
});

/** Loads the state of this year's tasks: the clerk's own, or those of the manager's store. */
async function loadTasks(): Promise<void> {
  if (!isGranted('C1CC0079')) return drawPart('tasks', []);
  const asker = viewer();
  const answer = await readTasks();
  // Another user may have logged in meanwhile.
  if (answer?.success && asker === viewer()) drawPart('tasks', oneOrMany(answer.data));
}

/** The panels with the store's sales, members and tasks. */
export const panels = definePage({
  showPanels(menus: Record<string, MenuItem>) {
    grants = { owner: viewer(), menus };
    void base.getSalesInfo();
    drawPart('members', isGranted('C1CC0078') ? [{}] : []);
    void loadTasks();
  },

  /** Removes another user's figures at once. The present user's figures come with her menus. */
  hideOthersPanels() {
    if (grants.owner !== viewer()) panels.showPanels({});
  },

  openMembers() {
    VekApiUI.openWindow('base', 'vipSales', { title: 'VIP分析', content: 'html/analysis/vip_sales', ...chosenDates() });
  },

  openTasks(_: unknown, figure: HTMLElement) {
    const select_type = figure.getAttribute('val');
    const params = select_type ? { title: '任务列表', select_type } : { title: '会员维护任务' };
    VekApiUI.openWindow('base', 'taskList', { content: 'html/task/list', ...params, ...thisYear() });
  },
});

changePage<typeof figures>({
  hasFigures: () => isGranted('C1CC0077'),

  /** When the clerk comes back to the page, she may have done some tasks. */
  getSalesInfo() {
    void loadTasks();
    return base.getSalesInfo();
  },

  /** Gives the figures the field names that all home tabs use. */
  async askFigures() {
    const dates = chosenDates();
    const { USERID: user_id, DEPARTID: depot_ids } = VekApi.getLoginUser();
    const result = await VekApi.invoke('MiraBrelService.indicator_analysis.QueryIndicatorSaleGeneralService', {
      ...periodOf(dates),
      date_type: dates.dateType,
      user_id,
      depot_ids,
    });
    const data = [result.data]
      .flat()
      .filter(Vek.isObject)
      .map((row) => ({
        bill_ssum: text(row, 'sale_sum'),
        plan_sums: text(row, 'plan_sum'),
        percents: text(row, 'finish_rate'),
      }));
    return { ...result, data };
  },

  figureOf(row) {
    const figure = base.figureOf(row);
    const { begDate, endDate } = chosenDates();
    return { ...figure, period: `本店${figure.period ?? ` ${begDate} ~ ${endDate} `}` };
  },

  onDateTabClick(_, tab) {
    chooseDates(tab.getAttribute('date_type')!);
    void base.getSalesInfo();
  },

  onSaleItemClick() {
    VekApiUI.openWindow('base', 'colligationSales', {
      title: '综合指标分析',
      content: 'html/analysis/colligation_sales',
      ...chosenDates(),
    });
  },
});
