/*
 * Drives three lists behind tabs: pool members to tick, clerks who have members, and clerks who
 * have applied for some. Once ready has built them, lists and current decide which one a search, a
 * tab tap or a reported change reloads. The ticks live in the shared chosen object, from which
 * next takes the ids it passes to the page of clerks. Tabs, sources and extras are reached through
 * page, so that an edition can replace them one by one.
 */
import { $, definePage, getClerkID, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, save, text } from 'kit';
import { chosen } from '../../_chosen';
import { conditions } from '../../_conditions';
import { idOf, lastPurchase, listMembers, type PoolList, searchOnPull, type Source, sourceOf, startSearch } from '../../_members';
import search from '../../_search.html';

const services = 'keloBrelService.service.vip';
/** The clerks who have members, and those who have applied for some. */
type Clerks = 'assigned' | 'applying';
/**
 * The part of the list options that an edition may replace; place, row type and fields stay with
 * ready.
 */
type ClerkSource = Pick<Parameters<typeof list>[0], 'service' | 'pageSize' | 'query'>;

/** The lists in the order of the tabs. */
let lists: Pick<List<ServerRecord>, 'reload'>[] = [];
let pool: PoolList;
let current = 0;

const nameOf = (clerk: ServerRecord) => text(clerk, 'vip_extend', 'clerk_name');
/**
 * Until ready has filled lists, lists[current] is undefined and the call does nothing.
 */
const reloadCurrent = () => lists[current]?.reload();

/**
 * The flag travels as a string: '1' opens the page for handing members over, '0' for unbinding
 * them one by one. That page sends the event named here after a change, which reloads the current
 * list.
 */
function openMembers(clerk: ServerRecord, isVipTranslate: string): void {
  VekApiUI.openWindow('base', 'clerkVipDetail', {
    title: isVipTranslate === '1' ? '转移会员列表' : '已分配会员详情',
    content: 'html/vip/vip_fenpei_detail',
    eventName: 'onVipClerkChange',
    vip_extend_id: text(clerk, 'vip_extend_id'),
    vip_extend: nameOf(clerk),
    isVipTranslate,
  });
}

/** Here a manager gives the store's members to its clerks. */
export const page = definePage({
  ready() {
    // Without a clerk id just the layout is set up: there are no tabs, and lists stays empty.
    if (!getClerkID()) return void VekApiUI.initLayout();
    $('.search').replaceWith(search);
    page.drawFilter();
    VekApiUI.initLayout();
    searchOnPull(() => page.doSearch());
    $('.tabs').createVekTab({ tabs: page.getVipTabs(), borderBottom: true, onTabClick: page.onTab });
    pool = listMembers(page.getSource(), {
      at: '#pool',
      fields: (member) => ({
        isChoosable: true,
        VIP_CHECKED: chosen.tickOf(idOf(member)),
        ...page.getExtras(member),
      }),
      loaded: chosen.onRows,
    });
    // Needs pool, whose askAll it takes. The count goes into the button, so 2 gives 下一步（2） and 0
    // the bare label.
    chosen.startChoosing({
      askAll: pool.askAll,
      action: (count) => (count ? `下一步（${count}）` : '下一步'),
      changedAll: page.onAllChosen,
    });
    const assigned = list({
      at: '#assigned',
      row: 'clerk',
      ...page.getClerks('assigned'),
      // Name Li with code 12 gives Li(12); an empty code leaves out the brackets too.
      fields: (clerk) => {
        const code = text(clerk, 'department_user_id');
        return { clerk: `${nameOf(clerk)}${code && `(${code})`}`, vip_sum: text(clerk, 'vip_sum') };
      },
    });
    const applying = list({ at: '#applying', row: 'applicant', ...page.getClerks('applying') });
    // The order must match getVipTabs, because onTab uses a tab's position as the index. An
    // edition can therefore drop tabs from the end but not from the middle. getVipstwo also relies
    // on applying being at 2.
    lists = [pool, assigned, applying];
    VekApiUI.addEventCallback('onVipClerkChange', reloadCurrent);
  },

  getExtras: lastPurchase,

  getVipTabs: () => [{ name: '公共池会员' }, { name: '已分配会员' }, { name: '审批申请' }],

  drawFilter: () => conditions.drawConditions({ hasLevels: true, hasStates: true, changed: () => page.doSearch() }),

  getSource: (): Source => sourceOf('VipCommonPoolQueryDepoterService', () => ({ ...conditions.query(), order_type: '1' })),

  getClerks: (kind: Clerks): ClerkSource => ({
    service: `${services}.${{ assigned: 'VipAllocateCountQueryService', applying: 'VipCommonPoolCountQueryService' }[kind]}`,
    pageSize: 10,
    query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, depot_id: VekApi.getLoginUser().DEPARTID }),
  }),

  /** Also a tap on the tab that is already open loads its list anew, because others assign members too. */
  onTab(tab: HTMLElement) {
    current = $(tab).index();
    $('.foot-bar').toggleClass('dn', current !== 0);
    reloadCurrent();
  },

  doSearch: (key?: unknown): void =>
    startSearch(key, () => {
      // Rows ask chosen for their ticks while they are drawn, so it is cleared before the reload.
      chosen.clear();
      reloadCurrent();
    }),

  /** The page with a clerk's applications calls this after each decision. */
  getVipstwo: () => lists[2]?.reload(),

  /** Loads the list again, so that all its rows have their ticks. */
  onAllChosen: () => pool.reload(),

  openMember: (member: ServerRecord) => chosen.tick(idOf(member)),

  next() {
    const ids = chosen.ids();
    if (!ids.length) return void VekApiUI.showToast('请先选择会员');
    const content = 'html/vip/vip_fpdg';
    // The ids travel as one string, such as 4,9, with their number beside it for the next page to
    // show.
    VekApiUI.openWindow('base', 'tosphy', { title: '分配给导购', content, length: ids.length, vip_id: ids.join() });
  },

  openClerk: (clerk: ServerRecord) => openMembers(clerk, '0'),
  transferFrom: (clerk: ServerRecord) => openMembers(clerk, '1'),

  async unbindAll(clerk: ServerRecord) {
    const clerk_id = text(clerk, 'vip_extend_id');
    // An empty id stops here, so no request to unbind goes out without a clerk.
    if (!clerk_id) return;
    const { USERNAME: create_name, DEPARTID: department_id } = VekApi.getLoginUser();
    const saved = await save({
      service: `${services}.VipByClerkerUpdatesService`,
      params: { clerk_id, clerk_name: nameOf(clerk), create_name, department_id },
      confirm: '确定解绑该导购下的所有会员？',
      done: '全部解绑成功',
      failed: '全部解绑失败',
      repeatable: true,
    });
    if (saved) reloadCurrent();
  },

  // No event name goes along here, unlike in openMembers: the opened page calls getVipstwo after a
  // decision.
  openApplicant: (clerk: ServerRecord) =>
    VekApiUI.openWindow('base', 'tosphy', {
      title: '审批申请会员',
      content: 'html/vip/vip_sp_huiyuan',
      vip_extend_id: text(clerk, 'vip_extend_id'),
      vip_extend: nameOf(clerk),
    }),
});
