import { $, listIn, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { templateOf } from '../draw';
import { number, rowsOf } from '../reading';
import { failureBlock, request, type Service } from '../request';
import { drawTabs, type Query, type Tabs } from './choices';
import { tie } from './readingAnew';
import { countSent, findRows, findTotal } from './replies';
import { createShownRows, type Part } from './shownRows';

/** A query that reads `page` or `start` is sent for page after page; any other query only once. */
interface Paging {
  /** Counted from 1. For a service that counts from 0, send `page - 1`. */
  page: number;
  size: number;
  /** The number of rows before this page, and up to its end, as the old services want them. */
  start: number;
  end: number;
}

export interface Loaded<T> {
  /** The rows of this page. */
  rows: T[];
  page: number;
  /** The number of rows on all pages; if the server doesn't tell it, on the pages so far. */
  total: number;
  result: RequestResult;
  list: HTMLElement;
}

export interface ListOptions<T> {
  service: Service;
  /** All parameters of the request, also `page` and `size`: the list adds none by itself. */
  query?: Query<Paging>;
  /** Rows in a page; 20 by default. */
  pageSize?: number;
  tabs?: Tabs;
  /**
   * The selector of the list's place. If it finds several elements, as one in each tab's pane, each becomes a list of
   * its own and loads when it is first seen.
   */
  at?: string;
  /** The id of the row's template; an edition may have its own, as "row_tkw". */
  row?: string;
  /** Finds the rows in a reply that holds them in an unusual place: `({ data }) => data.list`. */
  rows?: (result: RequestResult) => unknown;
  /** More fields for the template, made from the record. `index` counts from 0 over all pages. */
  fields?: (record: T, index: number) => ServerRecord;
  /** The text of a list without rows. */
  empty?: string;
  /** Called after each page of rows has been drawn. */
  loaded?: (loaded: Loaded<T>) => void;
}

export interface List<T = ServerRecord> {
  /** Loads from the first page, as after a change of the page's own filters. */
  reload(): void;
  /** Loads the shown rows again, as after a change. The old rows and the scroll position stay until the answer comes. */
  refresh(): void;
  /** The records that are shown. */
  records(): T[];
  /**
   * Draws a record's row anew, with these changes to the record. Without `changes` the row shows what the user has
   * entered, and the list is no longer read anew by itself.
   */
  update(record: T, changes?: Partial<T>): void;
}

interface Answer<T> {
  result: RequestResult;
  /** Undefined when there was no readable answer. */
  records?: T[];
}

/** The next page of rows is loaded a little before the user reaches the end. */
const watch = (act: (seen: Element[]) => void) =>
  new IntersectionObserver(
    (entries) => {
      const seen = entries.filter((entry) => entry.isIntersecting).map(({ target }) => target);
      if (seen.length) act(seen);
    },
    { root: document, rootMargin: '400px 0px' },
  );

function begin<T extends ServerRecord>(list: HTMLElement, options: ListOptions<T>): List<T> {
  const { service, pageSize: size = 20, fields, empty = '暂无数据', loaded } = options;
  const shown = createShownRows(list, templateOf(options.row ?? 'row'), fields);
  const { parts, records, nodesOf } = shown;
  const query = tie(list, options.query, { reload, refresh, stop: clear });
  let total = 0;
  /** The number of the latest request for the next page. Its answer is ignored if the end of the rows has changed since. */
  let latest = 0;
  /** Raised whenever the list is emptied or read anew. Then answers that were asked for before are ignored. */
  let starts = 0;
  /** True once the user has been told that rows can't be read anew, and from the start when the list reads by itself. */
  let isTold = false;
  /** Unfolded rows stay unfolded when the list is read anew by itself, as the user may still be at work there. */
  let staysUnfolded = false;

  const end = watch(() => void load());
  const old = watch((seen) => {
    for (const part of parts) if (part.isOld && nodesOf(part).some((node) => seen.includes(node))) void renew(part);
  });

  function hasMore(result: RequestResult, page: number): boolean {
    if (!query.reads('page') && !query.reads('start')) return false;
    const count = countSent(result) || listIn(options.rows?.(result))?.length;
    if (!count) return false;
    const pages = number(result.data, 'PAGECOUNT') || Math.ceil(total / size);
    return pages ? page < pages : count === size;
  }

  /** Draws a page of rows, and behind the last one what follows the rows. */
  function show(page: number, answered: T[], result: RequestResult): void {
    const part = shown.draw(page, answered, staysUnfolded);
    const { records: rows } = part;
    // Some services send the total only with the first page. If the first page has none, there may be no rows left.
    total = findTotal(result, rows) || (page > 1 ? total : 0);
    part.hasMore = hasMore(result, page);
    if (!part.hasMore) shown.removeBehind(page);
    if (page === parts.length) showEnd(part);
    // An empty page never comes near the screen, so it could not be read anew. The page before it will show whether
    // there are more rows.
    if (page > 1 && !rows.length && !part.hasMore) shown.removeBehind(page - 1);
    loaded?.({ rows, page, total: total || records().length, result, list });
  }

  function showEnd(last: Part<T>): void {
    latest++;
    end.disconnect();
    $(list).children('.load-more, .nodata').remove();
    // An element of its own marks the end, because a page may hide or redraw the last row.
    if (last.hasMore) end.observe($('<div class="load-more">').appendTo(list)[0]);
    else if (!records().length) $('<div class="nodata">').text(empty).appendTo(list);
  }

  async function ask(page: number): Promise<Answer<T>> {
    const result = await request(service, query.params({ page, size, start: (page - 1) * size, end: page * size }));
    const found = result.success ? (options.rows ? rowsOf(options.rows(result)) : findRows(result)) : undefined;
    return { result, records: found as T[] | undefined };
  }

  async function load(): Promise<void> {
    const own = ++latest;
    const page = parts.length + 1;
    end.disconnect();
    $(list).children('.load-more').remove();
    if (page > 1) $(list).append('<div class="load-more loading">正在加载</div>');
    // The first page reads the choices only now: a list in a hidden pane loads late, and the user may have chosen on
    // meanwhile.
    else query.restart();
    const { result, records: found } = await ask(page);
    if (own !== latest) return;
    $(list).removeClass('loading').children('.load-more').remove();
    if (found) show(page, found, result);
    else if (page > 1) failureBlock('load-more', result, load).appendTo(list);
    else failureBlock('nodata failed', result, reload).appendTo(list);
  }

  function clear(): void {
    total = 0;
    latest++;
    starts++;
    end.disconnect();
    old.disconnect();
    shown.clear();
  }

  function fail({ msg }: RequestResult): void {
    if (!isTold) void VekApiUI.showToast(msg || '查询数据失败');
    isTold = true;
  }

  async function renew(part: Part<T>): Promise<void> {
    part.isOld = false;
    const own = starts;
    const page = parts.indexOf(part) + 1;
    const { result, records: found } = await ask(page);
    if (own !== starts || !parts.includes(part) || query.isInUse()) return;
    if (found) shown.keepPlace(() => show(page, found, result));
    else fail(result);
  }

  async function renewAll(): Promise<void> {
    const own = starts;
    // At the top of the list the first page is enough; further pages load when the user scrolls.
    const answers = await Promise.all((window.scrollY ? parts : [0]).map((_, at) => ask(at + 1)));
    if (own !== starts || query.isInUse()) return;
    const failed = answers.find((answer) => !answer.records);
    if (failed) return fail(failed.result);
    const { scrollY } = window;
    clear();
    answers.forEach(({ result, records: found }, at) => (!at || parts[at - 1]?.hasMore) && show(at + 1, found!, result));
    window.scrollTo(0, scrollY);
  }

  /** Reads anew only the rows near the screen, and always the first page, whose reply holds the numbers above the list. */
  function refresh(isQuiet = false): unknown {
    if (query.hasChanged() || !records().length || !$(list).is(':visible')) return reload();
    starts++;
    isTold = isQuiet;
    staysUnfolded = isQuiet;
    query.setInUse(false);
    old.disconnect();
    if (shown.isArranged()) return renewAll();
    for (const part of parts) {
      part.isOld = true;
      for (const node of nodesOf(part)) old.observe(node);
    }
    return renew(parts[0]!);
  }

  function reload(): void {
    clear();
    $(list).addClass('loading');
    if ($(list).is(':visible')) void load();
    else end.observe(list);
  }

  function update(record: T, changes?: Partial<T>): void {
    if (!records().includes(record)) return;
    // Without `changes` the record holds what the user has entered.
    if (!changes) query.setInUse(true);
    Object.assign(record, changes);
    shown.redraw(record);
  }

  reload();
  return { reload, refresh: () => void refresh(), update, records };
}

/**
 * Fills the page's list, page after page as the user scrolls:
 *
 *     list({ service, query: ({ page, size, search }) => ({ check_name: search, pageIndex: page, pageSize: size }) });
 *
 * The page holds `<div class="list"></div>` and `<template id="row">`. A function that the row names with `tap` gets
 * the row's record. The list loads anew when the user changes a control that the query reads: search box, tabs, dates
 * or sort heads.
 */
export function list<T extends ServerRecord = ServerRecord>(options: ListOptions<T>): List<T> {
  const lists: List<T>[] = [];
  const refresh = () => lists.forEach((one) => one.refresh());
  // A tap on the open tab leads back to the top and reads the rows anew.
  if (options.tabs)
    drawTabs(options.tabs, () => {
      window.scrollTo(0, 0);
      refresh();
    });
  const places = $(options.at ?? '.list').toArray();
  if (!places.length) throw new Error(`The page has no place "${options.at ?? '.list'}" for its list`);
  lists.push(...places.map((place) => begin(place, options)));
  return {
    reload: () => lists.forEach((one) => one.reload()),
    refresh,
    records: () => lists.flatMap((one) => one.records()),
    update: (record, changes) => lists.forEach((one) => one.update(record, changes)),
  };
}
