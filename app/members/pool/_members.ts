import { $, html, onLoginListener, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, list, type List, type Loaded, onPull, request, text } from 'kit';
import { describeMember, factsLine } from '../shared/memberRow';
import search from './_search.html';

/** The service that a list gets its members from. Some editions have other services, which take other parameters. */
export interface Source {
  service: string | ((params: ServerRecord) => Promise<RequestResult>);
  pageSize: number;
  /** All parameters for a page of the list. */
  query(page: number, size: number, search: string): ServerRecord;
  /** What a row shows besides the fields that every member's row has. */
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

/** A page size that is larger than any store's number of members. */
const everybody = 10_000_000;

/**
 * The text that the page's lists were last searched for. The lists also load anew without a search, for example after a change of
 * tabs. They then keep to this text, not to what is still being typed, so that they show the members who have been chosen.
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

/** A member's state and last purchase, on a line of their own, because ticks and buttons leave little room in the others. */
export function lastPurchase(member: ServerRecord): ServerRecord {
  const { vip_state, stateClass } = describeMember(member);
  const day = dayOf(text(member, 'vip_lastbuy_date'));
  const state = html`<span class="${stateClass}">${vip_state}</span>`;
  return { last: '', vip_state: '', more: factsLine(state, day ? `最近消费 ${day}` : '从未消费') };
}

/** Where the lists of most editions get their members from. `keys` answers the parameters that only this list has. */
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

/** Starts the shown list anew, after a search or a pull, with the text in the search box or with `key`. */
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

/** Opens a page that has one such list with a search bar. If the page has an element `search`, the bar takes its place. */
export function openSearch(page: Searched): void {
  if ($('.search').length) $('.search').replaceWith(search);
  else $('body').prepend(search);
  page.drawFilter();
  VekApiUI.initLayout();
  onLoginListener();
  searchOnPull(() => page.doSearch());
}

/** Runs a function of the page that has opened this one, or of one that stands below it. */
export const callPage = (window: string, name: string): void => void VekApiUI.callFunction(window, 'content', name);

export const idOf = (member: ServerRecord): string => text(member, 'vip_id');
