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

export interface List<T = ServerRecord> {
  /** Starts anew, as after a change of the page's own filters. */
  reload(): void;
  /** Asks again for what is shown and keeps the rows until it comes, and the person's place, as after a change. */
  refresh(): void;
  /** Those that are shown. */
  records(): T[];
  /**
   * Draws a record's row anew, with these changes to the record. Without any, it is to show what the person has entered: the
   * list then isn't read anew by itself any more.
   */
  update(record: T, changes?: Partial<T>): void;
}

/**
 * One element around a page of rows, which the browser leaves out of its work while it is far from the screen: long
 * lists scroll as well as short ones. A grid lays out its rows itself. A page that is drawn anew begins with its former height.
 */
function boxFor(list: HTMLElement, rows: HTMLElement[], page: number, former?: HTMLElement): HTMLElement | undefined {
  if (!rows.length || getComputedStyle(list).display !== 'block') return undefined;
  const box = document.createElement('div');
  box.style.cssText = `content-visibility: auto; contain-intrinsic-height: auto ${former?.clientHeight || 1200}px`;
  // Only the first row of the list is a first child: the others have a line above them.
  if (page > 1) box.append(Object.assign(document.createElement('hr'), { hidden: true }));
  box.append(...rows);
  return box;
}

interface Answer<T> {
  result: RequestResult;
  /** None when there was no answer that can be read. */
  records?: T[];
}

/** One page of rows. */
interface Part<T> {
  records: T[];
  /** Holds the rows, unless the list lays them out itself. */
  box?: HTMLElement;
  hasMore: boolean;
  /** To be asked for again once it is near the screen. */
  isOld?: boolean;
}

/** A page is asked for while there is still something to scroll. */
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
  /** The answer to an earlier load comes too late. */
  let latest = 0;
  let starts = 0;
  /** That something could not be read anew is told once. */
  let isTold = false;
  /** The list is read anew by itself: who has unfolded a row is still at work there. */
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

  /** These records, but the former ones in place of their equals whose rows are unfolded: they stay as they are. */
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

  /** Draws a page behind the others, or in place of what it was before. */
  function show(page: number, answered: T[], result: RequestResult): void {
    const former = parts[page - 1];
    const found = withUnfolded(former, answered);
    const before = parts.slice(0, page - 1).reduce((sum, part) => sum + part.records.length, 0);
    const rows = found.flatMap((record, at) => (record === answered[at] ? rowOf(record, before + at) : shown.get(record)!));
    // Some services count only for the first page. Where that has no count, there may be no row any more.
    total = findTotal(result, found) || (page > 1 ? total : 0);
    const part: Part<T> = { records: found, box: boxFor(list, rows, page, former?.box), hasMore: hasMore(result, page) };
    const [next] = parts.slice(page).flatMap(nodesOf);
    if (next) $(next).before(nodesOf(part));
    else $(list).append(nodesOf(part));
    if (former) remove(former, found);
    parts[page - 1] = part;
    if (!part.hasMore) for (const gone of parts.splice(page)) remove(gone);
    if (page === parts.length) showEnd(part);
    // Without rows it never comes near the screen. Later the page before it finds out whether there is more.
    if (page > 1 && !found.length && !part.hasMore) parts.pop();
    if (rows.length) loadImageUrl(rows);
    loaded?.({ rows: found, page, total: total || shown.size, result, list });
  }

  function showEnd(last: Part<T>): void {
    latest++;
    end.disconnect();
    $(list).children('.load-more, .nodata').remove();
    // The last row can't tell when the end is near: a page may hide it, or draw it anew.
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
    // Only now: a list in a hidden pane waits, and the person may choose on meanwhile.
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

  /** What changes above the screen must not move what the person sees. */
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

  /** Where the page has moved rows, or put others between them, they can only be drawn together. */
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
    // Who is at the top may as well begin with the first page.
    const answers = await Promise.all((window.scrollY ? parts : [0]).map((_, at) => ask(at + 1)));
    if (own !== starts || query.isInUse()) return;
    const failed = answers.find((answer) => !answer.records);
    if (failed) return fail(failed.result);
    const { scrollY } = window;
    clear();
    answers.forEach(({ result, records: found }, at) => (!at || parts[at - 1]?.hasMore) && show(at + 1, found!, result));
    window.scrollTo(0, scrollY);
  }

  /** Only what is near the screen is read at once, and the first page, whose reply has the numbers above the list. */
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
    // The page keeps in the record what the person has entered.
    if (!changes) query.setInUse(true);
    const row = rowOf(Object.assign(record, changes), records().indexOf(record));
    $(former).first().before(row).end().remove();
    loadImageUrl(row);
  }

  reload();
  return { reload, refresh: () => void refresh(), update, records };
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
