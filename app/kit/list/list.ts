import { $, createRows, listIn, loadImageUrl, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { number, rowsOf } from '../reading';
import { failureBlock, request, type Service } from '../request';
import { drawTabs, type Query, type Tabs, templateOf, tie } from './choices';
import { countSent, findRows, findTotal } from './replies';

/** A query that reads `page` or `start` is asked page after page; any other once. */
interface Paging {
  /** Counted from 1. For a service that counts from 0, send `page - 1`. */
  page: number;
  size: number;
  /** The rows before this page, and up to its end, as the old codes want them. */
  start: number;
  end: number;
}

export interface Loaded<T> {
  /** Those of this page. */
  rows: T[];
  page: number;
  /** Of all pages; where the server doesn't say, of those so far. */
  total: number;
  result: RequestResult;
  list: HTMLElement;
}

export interface ListOptions<T> {
  service: Service;
  /** All that is sent, the paging too: the list adds no key of its own. */
  query?: Query<Paging>;
  /** 20 unless told otherwise. */
  pageSize?: number;
  tabs?: Tabs;
  /** Where the rows go. Several elements, as one in each tab's pane, are several lists: each loads when it is first seen. */
  at?: string;
  /** Id of the row's template; an edition may have its own, as "row_tkw". */
  row?: string;
  /** The rows of a reply that holds them in a place of its own: `({ data }) => data.list`. */
  rows?: (result: RequestResult) => unknown;
  /** More fields for the template, made from the record. `index` counts from 0 over all pages. */
  fields?: (record: T, index: number) => ServerRecord;
  /** What a list without rows says. */
  empty?: string;
  /** Called after each page that was drawn. */
  loaded?: (loaded: Loaded<T>) => void;
}

export interface List<T> {
  /** Starts anew, as after a change of the page's own filters. */
  reload(): void;
  /** Asks again for what is shown and keeps the rows until it comes, and the person's place, as after a change. */
  refresh(): void;
  /** Those that are shown. */
  records(): T[];
  /** Draws a record's row anew, with these changes to the record. */
  update(record: T, changes?: Partial<T>): void;
}

/**
 * One element around a page of rows, which the browser leaves out of its work while it is far from the screen: long
 * lists scroll as well as short ones. A grid lays out its rows itself.
 */
function group(list: HTMLElement, rows: HTMLElement[], page: number): HTMLElement[] {
  if (!rows.length || getComputedStyle(list).display !== 'block') return rows;
  const box = document.createElement('div');
  box.style.cssText = 'content-visibility: auto; contain-intrinsic-height: auto 1200px';
  // Only the first row of the list is a first child: the others have a line above them.
  if (page > 1) box.append(Object.assign(document.createElement('hr'), { hidden: true }));
  box.append(...rows);
  return [box];
}

function begin<T extends ServerRecord>(list: HTMLElement, options: ListOptions<T>): List<T> {
  const { service, pageSize: size = 20, fields, empty = '暂无数据', loaded } = options;
  const template = templateOf(options.row ?? 'row');
  const query = tie(list, options.query, { reload, refresh, stop: clear });
  const shown = new Map<T, HTMLElement[]>();
  let page = 1;
  let total = 0;
  /** The answer to an earlier load comes too late. */
  let latest = 0;
  let starts = 0;

  // The next page is asked for while there is still something to scroll.
  const observer = new IntersectionObserver((entries) => entries.some((entry) => entry.isIntersecting) && void load(), {
    root: document,
    rootMargin: '400px 0px',
  });

  function rowOf(record: T, index: number): HTMLElement[] {
    const row = createRows(template, [record], fields && (() => fields(record, index)));
    shown.set(record, row);
    return row;
  }

  function hasMore(result: RequestResult): boolean {
    if (!query.reads('page') && !query.reads('start')) return false;
    const count = countSent(result) || listIn(options.rows?.(result))?.length;
    if (!count) return false;
    const pages = number(result.data, 'PAGECOUNT') || Math.ceil(total / size);
    return pages ? page < pages : count === size;
  }

  function show(records: T[], result: RequestResult): void {
    const before = shown.size;
    const rows = records.flatMap((record, at) => rowOf(record, before + at));
    observer.disconnect();
    $(list).children('.load-more, .nodata').remove();
    $(list).append(group(list, rows, page));
    if (rows.length) loadImageUrl(rows);
    // Some services count only for the first page.
    total = findTotal(result, records) || total;
    // The last row can't tell when the end is near: a page may hide it, or draw it anew.
    if (hasMore(result)) observer.observe($('<div class="load-more">').appendTo(list)[0]);
    else if (!shown.size) $('<div class="nodata">').text(empty).appendTo(list);
    page++;
    loaded?.({ rows: records, page: page - 1, total: total || shown.size, result, list });
  }

  async function ask(wanted: number) {
    const result = await request(service, query.params({ page: wanted, size, start: (wanted - 1) * size, end: wanted * size }));
    const records = result.success && (options.rows ? rowsOf(options.rows(result)) : findRows(result));
    return { result, records: records as T[] | false | undefined };
  }

  async function load(): Promise<void> {
    const own = ++latest;
    observer.disconnect();
    $(list).children('.load-more').remove();
    if (page > 1) $(list).append('<div class="load-more loading">正在加载</div>');
    // Only now: a list in a hidden pane waits, and the person may choose on meanwhile.
    else query.restart();
    const { result, records } = await ask(page);
    if (own !== latest) return;
    $(list).removeClass('loading').children('.load-more').remove();
    if (records) show(records, result);
    else if (page > 1) failureBlock('load-more', result, load).appendTo(list);
    else failureBlock('nodata failed', result, reload).appendTo(list);
  }

  function clear(): void {
    [page, total] = [1, 0];
    latest++;
    starts++;
    shown.clear();
    observer.disconnect();
    $(list).empty();
  }

  async function refresh(): Promise<void> {
    if (!shown.size || !$(list).is(':visible')) return reload();
    const own = ++starts;
    // Who is at the top may as well begin with the first page.
    const pagesInUse = () => (window.scrollY > 0 ? page - 1 : 1);
    const answers: Awaited<ReturnType<typeof ask>>[] = [];
    // The person may scroll on meanwhile.
    while (answers.length < pagesInUse()) {
      const missing = Array.from({ length: pagesInUse() - answers.length }, (_, at) => ask(answers.length + at + 1));
      answers.push(...(await Promise.all(missing)));
      if (own !== starts) return;
      const failed = answers.find(({ records }) => !records);
      if (failed) return void VekApiUI.showToast(failed.result.msg || '查询数据失败');
    }
    const { scrollY } = window;
    const heights = [...list.children].map((box) => box.clientHeight);
    clear();
    for (const { records, result } of answers) show(records as T[], result);
    for (const [at, box] of [...list.children].entries())
      if (heights[at]) (box as HTMLElement).style.containIntrinsicHeight = `auto ${heights[at]}px`;
    window.scrollTo(0, scrollY);
  }

  function reload(): void {
    clear();
    $(list).addClass('loading');
    if ($(list).is(':visible')) void load();
    else observer.observe(list);
  }

  function update(record: T, changes?: Partial<T>): void {
    const former = shown.get(record);
    if (!former) return;
    const row = rowOf(Object.assign(record, changes), [...shown.keys()].indexOf(record));
    $(former).first().before(row).end().remove();
    loadImageUrl(row);
  }

  reload();
  return { reload, refresh: () => void refresh(), update, records: () => [...shown.keys()] };
}

/**
 * Fills the page's list, page after page as the person scrolls:
 *
 *     list({ service, query: ({ page, size, search }) => ({ check_name: search, pageIndex: page, pageSize: size }) });
 *
 * The page holds `<div class="list"></div>` and `<template id="row">`. A function that the row names with `tap` gets the
 * row's record. Search box, tabs, dates and sort heads are tied in as far as the query reads them.
 */
export function list<T extends ServerRecord = ServerRecord>(options: ListOptions<T>): List<T> {
  drawTabs(options.tabs);
  const places = $(options.at ?? '.list').toArray();
  if (!places.length) throw new Error(`The page has no place "${options.at ?? '.list'}" for its list`);
  const lists = places.map((place) => begin(place, options));
  return {
    reload: () => lists.forEach((one) => one.reload()),
    refresh: () => lists.forEach((one) => one.refresh()),
    records: () => lists.flatMap((one) => one.records()),
    update: (record, changes) => lists.forEach((one) => one.update(record, changes)),
  };
}
