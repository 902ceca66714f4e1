import { $, Brel, definePage, onLoginListener, type RequestResult, type ServerRecord, toVipDetail, VekApi, VekApiUI } from 'core';
import { FilterParts, latest, list, type List, type Loaded, onNewDay, onPull, text } from 'kit';
import { phoneOf } from '../_facts';
import { runOption, tilesFor, toggleOptions } from '../_options';
import { onCommonVipOpClick } from '../shared/actions';
import { describeMember } from '../shared/memberRow';
import { selection, type SelectionRules } from '../shared/selection';
import { type Asking, getVips, hasFilter, listed } from './_listed';
import screen from './_screen.html';

/** What differs between the member lists. */
export interface MemberList extends Asking {
  pageSize: number;
  /** The parameters of the list's request, without those for its paging. */
  query(search: string): ServerRecord;
  /** What a row shows besides the fields that every member's row has. */
  fields?(member: ServerRecord): ServerRecord;
  /**
   * Asks for the numbers that the elements above the list show. The answer's `data` has them by the elements' attribute `count`.
   * Called after a refresh.
   */
  count?(): Promise<RequestResult<Record<string, unknown>> | undefined>;
  /**
   * The rules for choosing several members. Without these rules nobody can be chosen. The page's `actOnChosen` acts on the chosen
   * members.
   */
  choosing?: SelectionRules;
  loaded?(loaded: Loaded<ServerRecord>): void;
}

$(document.body).prepend(screen);

let own: MemberList;
let members: List<ServerRecord>;
/** True when the numbers above the list are to be asked for anew, as soon as the list has loaded. */
let isCountDue = true;
/** True when the next request starts a new list. Otherwise the shown rows are read again, and nothing around them changes. */
let isNewList = true;
/** True after the user has gone on from this list to one of its members. */
let hasLeftForMember = false;
/** The id of the member whose operations were open when the list was read anew. */
let unfolded: string | undefined;

const searchBox = () => $('.input-con .ipt');

/** Starts a new list: the search, the total and the chosen members of the former list go. */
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

const count = latest(async () => own.count?.());

async function recount(): Promise<void> {
  isCountDue = false;
  const result = await count();
  // After a refresh these numbers are out of date.
  if (!result || isCountDue) return;
  isCountDue = !result.success;
  if (!result.success) return void VekApiUI.showToast(result.msg || '获取数据失败');
  $('[count]').text(function (_, former) {
    return text(result.data, this.getAttribute('count')!) || former;
  });
}

/** Called when a new day begins, just before the list loads anew: moves the filter's days on. */
function moveFilter(before: Date): void {
  const moved = FilterParts.movedOn(listed._d_vip_filter, before);
  if (JSON.stringify(moved) === JSON.stringify(listed._d_vip_filter)) return;
  listed._d_vip_filter = moved;
  isCountDue = isNewList = true;
}

function unfoldAgain(): void {
  const row = $('.list .row').filter((_, one) => one.getAttribute('vip_id') === unfolded);
  // The member's row may be further down and come later. Until then `unfolded` keeps her.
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
}

/** Other pages send this event when they have changed a member. After a visit to a member the rows are read anew anyway. */
export const refreshOnChange = (): void =>
  void VekApiUI.addEventCallback('upImg', () => hasLeftForMember || memberList.renew(), device.page.window, device.page.frame);

/** Opens the side filter at `url`. The filter's answer takes the place of the former one. */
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

/** These parameters of the page. A parameter that the page lacks is empty. */
export const presets = (names: string[]): Record<string, string> =>
  Object.fromEntries(names.map((name) => [name, text(device.page.params, name)]));

/** What all member lists do. A page replaces the functions that it needs otherwise. */
export const memberList = definePage({
  /** Starts the list anew, but not the numbers above it. */
  reloadList() {
    isNewList = true;
    members.reload();
  },

  /** Starts the list and the numbers above it anew. */
  refresh() {
    isCountDue = true;
    memberList.reloadList();
  },

  /**
   * Reads the shown rows again, because the member may have bought something, or got a coupon or another clerk. While the user is
   * choosing members, the ticks stay and nothing is read.
   */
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
