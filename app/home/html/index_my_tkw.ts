import '../_badge';
import '../_outside';
import { $, basePage, changePage, datesOf, Menu, Vek, VekApi, VekApiUI, type MenuItem } from 'core';
import type { page } from './index_my';
import type { figures } from '../_figures';
import type { menus } from '../_menus';
import { notices } from '../_notices';
import { drawPart } from '../_parts';
import { slides } from '../_slides';
import { tasks } from '../_tasks';

/** The windows of the menus that come first; each kind of user has these menus by other codes. */
const first = [
  'attendance_book', 'growth_path_info', 'question_answer_list', 'study_paradise', 'study_paradise_4594', 'forum_list', 'styleDetailWin',
];
/** Two rows of tiles, the last of which leads to all menus. */
const room = 7;

function choose(tiles: MenuItem[]): MenuItem[] {
  const place = ({ win_name }: MenuItem) => (first.includes(win_name) ? first.indexOf(win_name) : first.length);
  let shown = [...tiles].sort((one, other) => place(one) - place(other));
  if (shown.length > room) shown = shown.filter(({ win_name }) => win_name !== 'green_channel');
  return shown.length > room ? [...shown.slice(0, room), Menu.getInfo('_C1CC00008')!] : shown;
}

const told = new Set<string>();

/** Tells a clerk at once when the company has given him another role. */
async function watchRole(): Promise<void> {
  if (VekApi.getLoginUser().SESSIONKEY) {
    const { data } = await VekApi.microservice('mira-service-mobile/api/mobile/msgnotify/show/rolemsg', {}, null, false);
    const [id, text] = ['MSG_ID', 'MSG_REMARK'].map((name) => String(Vek.getVal(data, name, '1') ?? ''));
    if (id && !told.has(id)) {
      told.add(id);
      await VekApiUI.ask({ url: 'html/common/gold_award', name: 'index_my_tkw_gold_award', params: { data: text } });
    }
  }
  setTimeout(watchRole, 10_000);
}

const base = basePage<typeof page & typeof figures & typeof menus>();

/** What a person may see here is granted as menus are. */
async function loadFigures(): Promise<void> {
  void tasks.loadTasks();
  drawPart('members', Menu._allmenus_.C1CC0078 ? [{}] : []);
  if (Menu._allmenus_.C1CC0077) await base.loadFigures();
  else $('[part="figures"]').addClass('dn');
}

/** An analysis opens with the period that is chosen here. */
function openAnalysis(name: string, title: string, content: string): void {
  const { dateType } = base.currentPeriod();
  const { start: begDate, end: endDate } = datesOf(dateType, true);
  VekApiUI.openWindow('base', name, { title, content, dateType, begDate, endDate });
}

changePage<typeof base & { openMembers(): void }>({
  loadFigures,

  parts: {
    ...base.parts,
    slides: () => slides.loadSlides(),
    sections: () => notices.loadSections(),
  },

  ready() {
    base.ready();
    VekApiUI.addEventCallback('read', () => notices.loadNotices());
    void watchRole();
  },

  async askGroups() {
    const { USERID: userId } = VekApi.getLoginUser();
    const result = await VekApi.microservice('mira-service-mobile/api/mobile/menugroup/app/query/user/menu', { userId, searchstr: 'C1CC' });
    return { ...result, data: [{ groupId: '', groupName: '', item: result.data }] };
  },

  /** One group of a few menus; other pages read from the store which ones the user has. */
  drawGroups(groups, template) {
    const tiles = new Map(groups.flatMap((group) => group.tiles).map((tile) => [tile.menuId, tile]));
    VekApi.storage('menus', [...tiles.keys()].join());
    base.drawGroups([{ groupName: '', tiles: choose([...tiles.values()]) }], template);
    // Until now it wasn't known whether there are figures.
    if ($('[part="figures"]').hasClass('dn')) void loadFigures();
  },

  askFigures(_, date_type) {
    const { start, end } = datesOf(date_type, true);
    const { USERID: user_id, DEPARTID: depot_ids } = VekApi.getLoginUser();
    return VekApi.invoke('MiraBrelService.indicator_analysis.QueryIndicatorSaleGeneralService', {
      beg_date: `${start} 00:00:00`, end_date: `${end} 23:59:59`, date_type, user_id, depot_ids,
    });
  },

  figureOf(row) {
    const [bill_ssum, plan_sums, percents] = ['sale_sum', 'plan_sum', 'finish_rate'].map((name) => Vek.getVal(row, name, '1'));
    return base.figureOf({ bill_ssum, plan_sums, percents });
  },

  openPeriod: () => openAnalysis('colligationSales', '综合指标分析', 'html/analysis/colligation_sales'),
  openMembers: () => openAnalysis('vipSales', 'VIP分析', 'html/analysis/vip_sales'),
});
