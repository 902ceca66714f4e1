import { $, createRows, listIn, loadImageUrl, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { number, rowsOf } from '../reading';
import { failureBlock, request, type Service } from '../request';
import { drawTabs, type Query, type Tabs, templateOf, tie } from './choices';
import { countSent, findRows, findTotal } from './replies';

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

/**
 * Wraps a page of rows in one element, which the browser doesn't render while it is far from the screen: so long lists
 * scroll smoothly. A grid gets no such element, as it must lay out its rows itself. A page that is drawn anew begins
 * with its former height.
 */
function boxFor(list: HTMLElement, rows: HTMLElement[], page: number, former?: HTMLElement): HTMLElement | undefined {
  if (!rows.length || getComputedStyle(list).display !== 'block') return undefined;
  const box = document.createElement('div');
  box.style.cssText = `content-visibility: auto; contain-intrinsic-height: auto ${former?.clientHeight || 1200}px`;
  // Styles give every row but the first child a line above it. The hidden element keeps a later page's first row from
  // being the first child.
  if (page > 1) box.append(Object.assign(document.createElement('hr'), { hidden: true }));
  box.append(...rows);
  return box;
}

interface Answer<T> {
  result: RequestResult;
  /** Undefined when there was no readable answer. */
  records?: T[];
}

/** One page of rows. */
interface Part<T> {
  records: T[];
  /** The element around the rows, unless the list lays them out itself. */
  box?: HTMLElement;
  hasMore: boolean;
  /** The page of rows must be read anew once it is near the screen. */
  isOld?: boolean;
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
  const template = templateOf(options.row ?? 'row');
  const query = tie(list, options.query, { reload, refresh, stop: clear });
  const parts: Part<T>[] = [];
  const shown = new Map<T, HTMLElement[]>();
  let total = 0;
  /** The number of the latest request. Answers to earlier requests are ignored. */
  let latest = 0;
  let starts = 0;
  /** True once the user has been told that rows can't be read anew, and from the start when the list reads by itself. */
  let isTold = false;
  /** Unfolded rows stay unfolded when the list is read anew by itself, as the user may still be at work there. */
  let staysUnfolded = false;

  const records = () => parts.flatMap((part) => part.records);
  const nodesOf = ({ box, records: own }: Part<T>) => (box ? [box] : own.flatMap((record) => shown.get(record) ?? []));

  const end = watch(() => void load());
  const old = watch((seen) => {
    for (const part of parts) if (part.isOld && nodesOf(part).some((node) => seen.includes(node))) void renew(part);
  });

  function rowOf(record: T, index: number): HTMLElement[] {
    const row = createRows(template, [record], fields && (() => fields(record, index)));
    shown.set(record, row);
    return row;
  }

  function hasMore(result: RequestResult, page: number): boolean {
    if (!query.reads('page') && !query.reads('start')) return false;
    const count = countSent(result) || listIn(options.rows?.(result))?.length;
    if (!count) return false;
    const pages = number(result.data, 'PAGECOUNT') || Math.ceil(total / size);
    return pages ? page < pages : count === size;
  }

  function remove(part: Part<T>, kept: T[] = []): void {
    const rows = new Set(kept.flatMap((record) => shown.get(record) ?? []));
    $(nodesOf(part).filter((node) => !rows.has(node))).remove();
    for (const record of part.records) if (!kept.includes(record)) shown.delete(record);
  }

  /**
   * The answered records. Where a former record is equal and its row is unfolded, the former one is kept, so that its
   * row stays as it is.
   */
  function withUnfolded(former: Part<T> | undefined, answered: T[]): T[] {
    if (!staysUnfolded || !former) return answered;
    const open = former.records.filter((record) => $(shown.get(record) ?? []).find('.slide-ico.dw').length);
    const byContent = new Map(open.map((record) => [JSON.stringify(record), record]));
    return answered.map((record) => {
      const content = JSON.stringify(record);
      const own = byContent.get(content);
      byContent.delete(content);
      return own ?? record;
    });
  }

  /** Draws a page of rows behind the others, or in place of its former state. */
  function show(page: number, answered: T[], result: RequestResult): void {
    const former = parts[page - 1];
    const found = withUnfolded(former, answered);
    const before = parts.slice(0, page - 1).reduce((sum, part) => sum + part.records.length, 0);
    const rows = found.flatMap((record, at) => (record === answered[at] ? rowOf(record, before + at) : shown.get(record)!));
    // Some services send the total only with the first page. If the first page has none, there may be no rows left.
    total = findTotal(result, found) || (page > 1 ? total : 0);
    const part: Part<T> = { records: found, box: boxFor(list, rows, page, former?.box), hasMore: hasMore(result, page) };
    const [next] = parts.slice(page).flatMap(nodesOf);
    if (next) $(next).before(nodesOf(part));
    else $(list).append(nodesOf(part));
    if (former) remove(former, found);
    parts[page - 1] = part;
    if (!part.hasMore) for (const gone of parts.splice(page)) remove(gone);
    if (page === parts.length) showEnd(part);
    // An empty page never comes near the screen, so it could not be read anew. The page before it will show whether
    // there are more rows.
    if (page > 1 && !found.length && !part.hasMore) parts.pop();
    if (rows.length) loadImageUrl(rows);
    loaded?.({ rows: found, page, total: total || shown.size, result, list });
  }

  function showEnd(last: Part<T>): void {
    latest++;
    end.disconnect();
    $(list).children('.load-more, .nodata').remove();
    // An element of its own marks the end, because a page may hide or redraw the last row.
    if (last.hasMore) end.observe($('<div class="load-more">').appendTo(list)[0]);
    else if (!shown.size) $('<div class="nodata">').text(empty).appendTo(list);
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
    parts.length = 0;
    shown.clear();
    end.disconnect();
    old.disconnect();
    $(list).empty();
  }

  function fail({ msg }: RequestResult): void {
    if (!isTold) void VekApiUI.showToast(msg || '查询数据失败');
    isTold = true;
  }

  /** Keeps the rows on the screen in place while `change` alters the rows above them. */
  function keepPlace(change: () => void): void {
    const seen = parts.flatMap(nodesOf).find((node) => node.getBoundingClientRect().bottom > 0);
    const top = seen?.getBoundingClientRect().top ?? 0;
    change();
    if (seen?.isConnected) window.scrollBy(0, seen.getBoundingClientRect().top - top);
  }

  async function renew(part: Part<T>): Promise<void> {
    part.isOld = false;
    const own = starts;
    const page = parts.indexOf(part) + 1;
    const { result, records: found } = await ask(page);
    if (own !== starts || !parts.includes(part) || query.isInUse()) return;
    if (found) keepPlace(() => show(page, found, result));
    else fail(result);
  }

  /** Whether the page has moved rows, or put other elements between them. Then all rows must be drawn together. */
  function isArranged(): boolean {
    const own = new Set<Element>(parts.flatMap(nodesOf));
    return $(list)
      .children()
      .not('.load-more')
      .toArray()
      .some((node) => !own.has(node));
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
    if (query.hasChanged() || !shown.size || !$(list).is(':visible')) return reload();
    starts++;
    isTold = isQuiet;
    staysUnfolded = isQuiet;
    query.setInUse(false);
    old.disconnect();
    if (isArranged()) return renewAll();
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
    const former = shown.get(record);
    if (!former) return;
    // Without `changes` the record holds what the user has entered.
    if (!changes) query.setInUse(true);
    const row = rowOf(Object.assign(record, changes), records().indexOf(record));
    $(former).first().before(row).end().remove();
    loadImageUrl(row);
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
