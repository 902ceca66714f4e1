import { $, Brel, definePage, onLoginListener, type RequestResult, type ServerRecord, toVipDetail, VekApi, VekApiUI } from 'core';
import { FilterParts, list, type List, type Loaded, onNewDay, onPull, text } from 'kit';
import { phoneOf } from '../_facts';
import { runOption, tilesFor, toggleOptions } from '../_options';
import { onCommonVipOpClick } from '../shared/actions';
import { describeMember } from '../shared/memberRow';
import { selection, type SelectionRules } from '../shared/selection';
import { type Asking, getVips, hasFilter, listed } from './_listed';
import screen from './_screen.html';

/** What tells one member list from the others. */
export interface MemberList extends Asking {
  pageSize: number;
  /** The request of a new list, without its paging. */
  query(search: string): ServerRecord;
  /** For the rows, besides what every member's row shows. */
  fields?(member: ServerRecord): ServerRecord;
  /** Its `data` has the numbers for the elements above the list, by their attribute `count`. Asked for after a refresh. */
  count?(): Promise<RequestResult<Record<string, unknown>> | undefined>;
  /** Without them nobody can be chosen. The page's `actOnChosen` does the rest. */
  choosing?: SelectionRules;
  loaded?(loaded: Loaded<ServerRecord>): void;
}

$(document.body).prepend(screen);

let own: MemberList;
let members: List<ServerRecord>;
let isCountDue = true;
/** Numbers that were asked for before the last refresh come too late. */
let refreshes = 0;
/** Otherwise the rows that are shown are asked for again, and nothing around them changes. */
let isNewList = true;
/** The person has gone on from this list to one of its members. */
let hasLeftForMember = false;
/** The member whose operations were open when the list was read anew. */
let unfolded: string | undefined;

const searchBox = () => $('.input-con .ipt');

/** A new list: what belongs to the former one goes. */
function begin(): void {
  isNewList = hasLeftForMember = false;
  unfolded = undefined;
  const search = String(searchBox().val()).trim();
  listed._d_quer_filter = { ...own.paging(1, own.pageSize), ...own.query(search) };
  listed.total = 0;
  searchBox().val(search);
  $('.total').text('');
  $('[tap="toChooseFilter"]').toggleClass('text-accent', hasFilter());
  selection.setChoosing(false);
}

function countAnew(): void {
  refreshes++;
  isCountDue = true;
}

async function recount(): Promise<void> {
  const asked = refreshes;
  isCountDue = false;
  const result = await own.count?.();
  if (!result || asked !== refreshes) return;
  isCountDue = !result.success;
  if (!result.success) return void VekApiUI.showToast(result.msg || '获取数据失败');
  $('[count]').text(function (_, former) {
    return text(result.data, this.getAttribute('count')!) || former;
  });
}

/** The list itself starts anew a moment later. */
function moveFilter(before: Date): void {
  const moved = FilterParts.movedOn(listed._d_vip_filter, before);
  if (JSON.stringify(moved) === JSON.stringify(listed._d_vip_filter)) return;
  listed._d_vip_filter = moved;
  countAnew();
  isNewList = true;
}

function unfoldAgain(): void {
  const row = $('.list .row').filter((_, one) => one.getAttribute('vip_id') === unfolded);
  // Rows further down come later, and keep theirs until then.
  if (!row.length || row.next().is('.options')) return;
  unfolded = undefined;
  void memberList.toggleOptions(row.data('record'), row.find('.icon-more')[0]!);
}

function onLoaded(loaded: Loaded<ServerRecord>): void {
  listed.total = loaded.total;
  $('.total').text(`${loaded.total} 位会员`);
  selection.onRowsDrawn(loaded.total);
  if (isCountDue && loaded.page === 1) void recount();
  if (unfolded) unfoldAgain();
  own.loaded?.(loaded);
}

async function getPage(query: ServerRecord): Promise<RequestResult> {
  const result = await getVips(query);
  if (!result.success && !listed.total) selection.onRowsDrawn(0);
  return result;
}

/** Starts the page's list. */
export function showMembers(given: MemberList): void {
  listed.asking = own = given;
  VekApiUI.initLayout();
  onLoginListener();
  onPull(() => memberList.refresh());
  if (own.choosing) selection.setRules(own.choosing);
  else $('[tap="toggleChoosing"]').remove();
  members = list({
    service: getPage,
    pageSize: own.pageSize,
    row: 'member',
    query({ page, size }) {
      if (page === 1 && isNewList) begin();
      return { ...listed._d_quer_filter, ...own.paging(page, size) };
    },
    fields: (member) => ({
      ...describeMember(member),
      VIP_CHECKED: selection.tickOf(member),
      isChoosable: Boolean(own.choosing),
      canCall: Boolean(phoneOf(member)),
      hasOptions: true,
      ...own.fields?.(member),
    }),
    loaded: onLoaded,
  });
  onNewDay(moveFilter);
  VekApiUI.onWindowShow(() => hasLeftForMember && memberList.renew());
  VekApiUI.addEventCallback('onOrderPaySuccess', () => {
    countAnew();
    memberList.renew();
  });
}

/** Other pages tell when they have changed a member's photo or enrolled somebody. */
export const refreshOnChange = (): void =>
  void VekApiUI.addEventCallback('upImg', () => memberList.refresh(), device.page.window, device.page.frame);

/** Opens the side filter at this address. Its answer takes the place of the former one. */
export async function chooseFilter(url: string, params: ServerRecord = {}): Promise<void> {
  const answer = await VekApiUI.ask({
    url,
    name: 'vipSearchFilter',
    eventName: 'onvipSearchFilterChoosed',
    params: { ...params, filters: listed._d_vip_filter },
  });
  if (!VekApi.isObject(answer)) return;
  listed._d_vip_filter = answer;
  memberList.refresh();
}

/** These parameters of the page; empty where it has none. */
export const presets = (names: string[]): Record<string, string> =>
  Object.fromEntries(names.map((name) => [name, text(device.page.params, name)]));

/** What all member lists do. A page replaces what it does otherwise. */
export const memberList = definePage({
  /** The list alone starts anew. */
  reloadList() {
    isNewList = true;
    members.reload();
  },

  /** So do the numbers above it. */
  refresh() {
    countAnew();
    memberList.reloadList();
  },

  /** She may have bought something meanwhile, or been given a coupon or another clerk. Who is choosing keeps her ticks. */
  renew() {
    if (selection.isChoosing() || selection.getTicked().length) return;
    hasLeftForMember = false;
    unfolded = $('.list .options').prev().attr('vip_id');
    members.refresh();
  },

  doSearch(key?: string) {
    if (typeof key === 'string') searchBox().val(key);
    memberList.refresh();
  },

  onUserlog(): void {
    memberList.refresh();
  },

  openMember(member: ServerRecord, row: HTMLElement) {
    if (selection.isChoosing()) return selection.tick(row);
    hasLeftForMember = true;
    memberList.toVipDetail(row, text(member, 'vip_id'));
  },

  toVipDetail: (row: HTMLElement, vip_id: string) => toVipDetail(row, vip_id),

  call: (member: ServerRecord): unknown => onCommonVipOpClick('call', member),

  toggleOptions(member: ServerRecord, button: HTMLElement): Promise<void> {
    hasLeftForMember = true;
    return toggleOptions(member, button, (row) => memberList.getVipOpBtns(member, row));
  },

  getVipOpBtns: async (member: ServerRecord, row: JQuery): Promise<JQuery> => tilesFor(member, row, Brel.VipOpts.getVipOptions()),

  onVipOpClick: runOption,
});
