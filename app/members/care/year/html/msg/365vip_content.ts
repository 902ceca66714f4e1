/*
 * Shows members in two tabs, page by page, with a search and filter chips. The chosen chips live
 * only in the DOM, where `query` reads them for each request, so a handler marks its choice first
 * and then refreshes. `ready` must have run before `refresh`, since it creates the list. The
 * methods call each other through `page`, and './365vip_content_vuq' replaces several of them, so
 * their names and results are a contract with that edition.
 */
import { $, definePage, html, type Markup, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, list, type List, request, rowsOf, text } from 'kit';
import { phoneOf } from '../../../../_facts';
import { describeMember } from '../../../../shared/memberRow';
import { noticesOf } from '../../../../shared/notices';
import { showSearched } from '../../../_search';

const { DEPARTID: depot_id, USERID: user_id } = VekApi.getLoginUser();
const services = 'com.kelo.app.service.service365';

interface Asked {
  at: number;
  size: number;
  search: string;
  tab: string;
}

let members: List<ServerRecord>;
/**
 * Becomes true at the first tap that opens the service window and stays so, to keep the window
 * callback from being registered twice.
 */
let followsWindow = false;

/**
 * A group without a checked chip gives '', the same value as the chip for all tasks.
 */
const chosenIn = (group: string) => $(group).children('.checked').attr('val') ?? '';

/** The user's members in the 365 care: those who wait for a step, and those for whom all steps are done. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const tabs = [
      { name: '待关怀', attr: { val: 0 } },
      { name: '已关怀', attr: { val: 1 } },
    ];
    $('.tabs').createVekTab({ tabs, borderBottom: true, onTabClick: () => page.onTab() });
    members = list({
      service: page.ask,
      pageSize: page.pageSize(),
      row: 'member',
      // Spaces around the search are dropped here, so " 138 " asks for "138".
      query: ({ page: at, size, search, tab }) => page.query({ at, size, search: search.trim(), tab }),
      fields: page.describe,
    });
    VekApiUI.addEventCallback('backSearch', () => page.refresh());
    void page.loadTasks();
  },

  // ------------------------------------------------------------------------------------------------------------ List

  pageSize: (): number => 10,
  ask: (params: ServerRecord): Promise<RequestResult> => request(`${services}.Query365VipListByUserService`, params),

  query: ({ at, size, search, tab }: Asked): ServerRecord => ({
    depot_id,
    index: 0,
    user_id,
    pageindex: at,
    pagesize: size,
    conditions: search,
    task_id: chosenIn('.tasks'),
    vip_state: chosenIn('.states'),
    wh_status: tab,
  }),

  // Falls back to '0', the tab of those who still wait, as long as no tab is active.
  activeTab: (): string => $('.vektab.active').attr('val') ?? '0',

  describe(member: ServerRecord): ServerRecord {
    const isValid = text(member, 'vip_state') === '1';
    // The spread comes first, so that the fields below it win over those of `describeMember`.
    return {
      ...describeMember(member),
      vip_state: isValid ? '有效' : '无效',
      stateClass: isValid ? '' : 'text-danger',
      VIP_NOTICES: html`${page.notices(member)}`,
      buttons: html`<button type="button" class="btn soft small" tap="to365Service">${page.careText()}</button>`,
    };
  },

  notices: (member: ServerRecord): Markup[] => noticesOf({ birMsg: text(member, 'VIP_BIRTHDAY') }),
  careText: (): string => (page.activeTab() === '1' ? '维护记录' : '待关怀'),

  // Does nothing here, but the tabs call it at each click, and the edition uses it to switch its
  // filters.
  onTab(): void {},
  refresh: (): void => members.reload(),

  /** The box shows what was searched for. */
  doSearch(typed?: string) {
    showSearched(typed);
    page.refresh();
  },

  // ---------------------------------------------------------------------------------------------------------- Filter

  askTasks: (): Promise<RequestResult> => request(`${services}.Check365VipListService`, { depot_id, index: 0, user_id }),

  // With true, the filter disappears when the server names no tasks. The edition answers false,
  // because it also keeps other filters there.
  hidesNoTasks: (): boolean => true,

  async loadTasks() {
    const result = await page.askTasks();
    if (!result.success) {
      const failure = { msg: result.msg || '加载筛选列表失败' };
      // The failure takes the place of the chips and gets `loadTasks` itself, so that the loading
      // can be run again from there.
      return void $('.tasks')
        .empty()
        .append(failureBlock('load-more', failure, page.loadTasks));
    }
    const tasks = rowsOf(result.data);
    $('.time-filter').toggleClass('dn', !tasks.length && page.hidesNoTasks());
    // The added first entry has an empty `task_id`, which filters nothing, and starts as the
    // checked one. Two tasks therefore give three chips; a task A with a count of 3 reads "A(3)".
    draw('.tasks', 'task', [{ task_id: '' }, ...tasks], (task, at) => ({
      state: at ? '' : 'checked',
      label: at ? `${text(task, 'task_name')}(${text(task, 'task_id_count')})` : '全部',
    }));
  },

  chooseFilter(_record: unknown, chip: HTMLElement) {
    // Only siblings lose the mark, so a choice among the tasks leaves the one among the states
    // alone.
    $(chip).addClass('checked').siblings().removeClass('checked');
    $('.slide-ico.dw').trigger('click');
    page.doSearch();
  },

  // ------------------------------------------------------------------------------------------------------ One member

  openMember: (member: ServerRecord) =>
    VekApiUI.openWindow('base', 'vipDetailWin', {
      title: '会员详情',
      content: 'html/vip/index',
      vip_id: text(member, 'vip_id'),
      concern: '',
      department_id: text(member, 'department_id'),
      vip_phone: phoneOf(member),
    }),

  to365Service(member: ServerRecord) {
    // When the clerk comes back, the list shows what she has done in that window or in those that it opened.
    if (!followsWindow) VekApiUI.onWindowShow(() => page.refresh());
    // Without this, a third opening would leave three callbacks, and each return would reload the
    // list three times.
    followsWindow = true;
    // The time in the name gives each opening a window name of its own.
    VekApiUI.openWindow('base', `365ServiceWin_${Date.now()}`, {
      title: '365服务',
      content: 'html/365Service/index',
      vip_id: text(member, 'vip_id'),
      vip_phone: phoneOf(member),
      wh_state: page.activeTab(),
    });
  },
});
