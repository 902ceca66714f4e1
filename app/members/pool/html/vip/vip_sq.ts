/*
 * Shows two lists behind tabs: the pool, from which the user can apply for members, and the user's
 * own applications. The open tab is kept in current, and refresh reloads the list at that index,
 * whether a tab, a search or a new sort order asks for it. Tabs, sources, extras and tools are
 * reached through page, so that an edition can replace them.
 */
import { $, Brel, definePage, html, type ServerRecord, toVipDetail, VekApi } from 'core';
import { save } from 'kit';
import { runOption, tilesFor, toggleOptions } from '../../../_options';
import { order, sortFilter } from '../../../shared/order';
import { conditions } from '../../_conditions';
import { idOf, lastPurchase, listMembers, openSearch, type PoolList, type Source, sourceOf, startSearch } from '../../_members';

type Tab = 'pool' | 'applied';
const userId = () => VekApi.getLoginUser().USERID!;

const applyButton = html`<button type="button" class="btn small soft" tap="setsq">申请</button>`;

/**
 * Wrapped in a function, because page is declared further down and can't be read yet at this
 * point.
 */
const loadOrders = sortFilter(() => page.refresh());

let lists: PoolList[] = [];
let current = 0;

/** The members who wait for a clerk, and those for whom the user has applied. The user can apply for members here. */
export const page = definePage({
  ready() {
    openSearch(page);
    $('.input-con-main').prepend('<span class="whose dn">我申请的会员</span>');
    $('.tabs').createVekTab({ tabs: page.getTabs(), borderBottom: true, onTabClick: page.onTab });
    // The order must match getTabs, since onTab stores the tab's position as the index into this
    // array.
    lists = [
      listMembers(page.getSource('pool'), {
        at: '#pool',
        fields: (member) => ({ buttons: applyButton, ...page.getExtras(member) }),
      }),
      listMembers(page.getSource('applied'), { at: '#applied', fields: page.getExtras }),
    ];
  },

  getTabs: () => [{ name: '公共池会员' }, { name: '申请记录' }],

  drawFilter: () => conditions.drawConditions({ hasLevels: true, changed: () => page.doSearch() }),

  // The pool is asked with the full conditions and the sort order. The applications take over
  // query_type alone and send an empty paramName, which fits their hidden search box.
  getSource: (tab: Tab): Source =>
    tab === 'pool'
      ? sourceOf('VipCommonPoolQueryService', () => ({
          ...conditions.query(),
          clerk_id: userId(),
          order_type: order.order_type,
        }))
      : sourceOf('VipCommonPoolRecordQueryService', () => ({
          query_type: conditions.query().query_type,
          paramName: '',
          vip_extend_id: userId(),
        })),

  getExtras: (member: ServerRecord): ServerRecord => ({ hasOptions: true, ...lastPurchase(member) }),

  onTab(tab: HTMLElement) {
    current = $(tab).index();
    page.showTools(current === 0);
    page.refresh();
  },

  /** The list of the user's own applications is neither searched nor sorted. */
  showTools(isPool: boolean) {
    if (isPool) void loadOrders();
    // On the second tab the search parts and the sort bar are hidden, and the .whose label takes
    // their place. Passing the wanted state makes a repeated call harmless.
    $('.input-con-main').children('.ipt-panel, .search-ico, .delete-ico').add('.sort-bar').toggleClass('dn', !isPool);
    $('.whose').toggleClass('dn', isPool);
  },

  // Until ready has filled lists there is nothing to reload, hence the optional call.
  refresh: (): void => lists[current]?.reload(),
  onUserlog: () => page.refresh(),
  doSearch: (key?: unknown): void => startSearch(key, page.refresh),

  openMember: (member: ServerRecord, row: HTMLElement) => toVipDetail(row, idOf(member)),

  toggleOptions: (member: ServerRecord, button: HTMLElement) =>
    toggleOptions(member, button, (row) => tilesFor(member, row, Brel.VipOpts.getVipOptions())),
  onVipOpClick: runOption,

  async setsq(member: ServerRecord) {
    const saved = await save({
      service: (params) => VekApi.invoke('keloBrelService.service.vip.VipCommonPoolInsertService', params, null, false),
      params: { vip_id: idOf(member), clerk_id: userId() },
      done: '申请成功',
      // One of the server's messages ends in a blank.
      failed: (reason) => reason.trim() || '获取数据失败',
      repeatable: true,
    });
    // The button stands in pool rows alone, so the pool is the list to reload, and it exists by
    // the time of a tap.
    if (saved) lists[0]!.reload();
  },
});
