import { $, onLoginListener, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, list, type List, type Loaded, onPull, request, text } from 'kit';
import { describeMember, factsLine } from '../shared/memberRow';
import search from './_search.html';

/** Where a list gets its members from. An edition has other services, which take other keys. */
export interface Source {
  service: string | ((params: ServerRecord) => Promise<RequestResult>);
  pageSize: number;
  /** All that is sent for a page. */
  query(page: number, size: number, search: string): ServerRecord;
  /** For the rows, besides what every member's row shows. */
  fields?(member: ServerRecord): ServerRecord;
}

interface MemberListOptions {
  at?: string;
  fields?(member: ServerRecord): ServerRecord;
  loaded?(loaded: Loaded<ServerRecord>): void;
}

export interface PoolList extends List<ServerRecord> {
  /** Asks for all members of the list at once. */
  askAll(): Promise<RequestResult>;
}

/** More than any store has. */
const everybody = 10_000_000;

/**
 * What the page's lists were last searched for. They load anew also without a search, as after a change of tabs: what is
 * only being typed must not show others than those who have been chosen.
 */
let searched = '';
export const searchText = (): string => searched;

/** Fills a list with members of the user's store. */
export function listMembers(source: Source, { at, fields, loaded }: MemberListOptions = {}): PoolList {
  const members = list({
    at,
    service: source.service,
    pageSize: source.pageSize,
    row: 'member',
    query: ({ page, size }) => source.query(page, size, searched),
    fields: (member) => ({ ...describeMember(member), ...source.fields?.(member), ...fields?.(member) }),
    loaded,
  });
  return { ...members, askAll: () => request(source.service, source.query(1, everybody, searched)) };
}

/** When a member last bought something, on a line of its own: beside ticks and buttons the first has no room for it. */
export function lastPurchase(member: ServerRecord): ServerRecord {
  const day = dayOf(text(member, 'vip_lastbuy_date'));
  return { last: '', more: factsLine(day ? `最近消费 ${day}` : '从未消费') };
}

/** The services of most editions. `keys` are those of the one list. */
export const sourceOf = (service: string, keys: () => ServerRecord): Source => ({
  service: `keloBrelService.service.vip.${service}`,
  pageSize: 10,
  query: (pageindex, pagesize, paramName) => ({
    pageindex,
    pagesize,
    paramName,
    depot_id: VekApi.getLoginUser().DEPARTID,
    ...keys(),
  }),
});

/** What a search and a pull do: the list that stands on the screen starts anew with what the search box holds, or `key`. */
export function startSearch(key: unknown, reload: () => void): void {
  const box = $('.input-con .ipt');
  if (typeof key === 'string' && key) box.val(key).trigger('input');
  searched = String(box.val());
  reload();
}

export const searchOnPull = (doSearch: () => unknown): void => onPull(() => doSearch());

interface Searched {
  drawFilter(): unknown;
  doSearch(): unknown;
}

/** How the pages begin that are one such list with its search, which may have a place of its own. */
export function openSearch(page: Searched): void {
  if ($('.search').length) $('.search').replaceWith(search);
  else $('body').prepend(search);
  page.drawFilter();
  VekApiUI.initLayout();
  onLoginListener();
  searchOnPull(() => page.doSearch());
}

/** Runs a function of the page that has opened this one, or that stands below it. */
export const callPage = (window: string, name: string): void => void VekApiUI.callFunction(window, 'content', name);

export const idOf = (member: ServerRecord): string => text(member, 'vip_id');
