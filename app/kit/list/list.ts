import {
  $,
  createRows,
  dropLoad,
  failureBlock,
  hasMore,
  loadImageUrl,
  loadPage,
  type PagedData,
  registry,
  type RequestResult,
  type ServerRecord,
  VekApi,
  VekApiUI,
} from 'core';

type Params = Record<string, any>;

export interface ListOptions<T> {
  /** The service that answers the rows page by page, or a function that asks for them in another way. */
  service: string | ((query: Params) => Promise<RequestResult>);
  /** What to ask for. A function is called for each page, so that the page's present filters count. */
  query?: Params | ((list: HTMLElement, page: number) => Params);
  /** The parameter that takes the text of the page's search box. */
  search?: string;
  pageSize?: number;
  /** Where the rows go. Several elements, as one in each tab, are several lists: each loads when it is first seen. */
  at?: string;
  /** Id of the row's template; an edition may have its own, as "row_tkw". */
  row?: string;
  /** More fields for the template, made from the record: text for `${name}`, markup for `${cb:name}`. */
  fields?: (record: T, index: number) => Params;
  /** What a list without rows says. */
  empty?: string;
  /** Called after each page that was drawn. */
  loaded?: (data: PagedData<T>, list: HTMLElement) => void;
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

function start<T extends ServerRecord>(list: HTMLElement, options: ListOptions<T>) {
  const { service, query, search, pageSize = 20, fields, empty = '暂无数据', loaded } = options;
  const template = VekApiUI.getTemplateByID(options.row ?? 'row');
  let page = 1;
  /** What was searched for; the box may hold what the person is typing next. */
  let sought: unknown;

  // The next page is asked for while there is still something to scroll.
  const observer = new IntersectionObserver((entries) => entries.some((entry) => entry.isIntersecting) && void load(), {
    root: document,
    rootMargin: '400px 0px',
  });

  function ask(): Promise<RequestResult> {
    if (page === 1) sought = $('.input-con .ipt').val() ?? '';
    const own = typeof query === 'function' ? query(list, page) : query;
    const params = {
      ...(VekApi.getVal(own, 'pageSize', true) ? {} : { pageIndex: page, pageSize }),
      ...(search && { [search]: sought }),
      ...own,
    };
    return typeof service === 'string' ? VekApi.invoke(service, params) : service(params);
  }

  async function load(): Promise<void> {
    observer.disconnect();
    $(list).children('.load-more').remove();
    const foot = $('<div class="load-more loading">正在加载</div>');
    if (page > 1) foot.appendTo(list);
    let rows: HTMLElement[] = [];
    const result = await loadPage(list, page, ask, {
      rows: (records) => group(list, (rows = createRows(template, [records].flat(), fields)), page),
      empty: (failed) => (failed ? failureBlock('nodata failed', failed, reload) : $('<div class="nodata">').text(empty)),
    });
    // A newer load goes on from here.
    if (!result) return;
    foot.remove();
    $(list).removeClass('loading');
    if (result.success) {
      page++;
      loadImageUrl(rows);
      if (hasMore(list)) observer.observe(rows.at(-1) ?? list);
      loaded?.(result.data, list);
    } else if (page > 1) {
      failureBlock('load-more', result, load).appendTo(list);
    }
  }

  function reload(): void {
    page = 1;
    dropLoad(list);
    $(list).empty().addClass('loading');
    if ($(list).is(':visible')) void load();
    else observer.observe(list);
  }

  reload();
  return { reload };
}

/** The lists that the page's search box narrows, and those that load anew when the page is pulled down. */
const searched: (() => void)[] = [];
const pulled: (() => void)[] = [];

/**
 * Fills the page's list, page after page as the person scrolls:
 *
 *     list({ service: 'MiraBrelService.Vip.QueryVipListService', query: { select_type: '1' }, search: 'check_name' });
 *
 * The page holds `<div class="list"></div>` and `<template id="row">`. A function that the row names with `tap` gets the
 * row's record. `reload` starts anew, as after a change of the filters.
 */
export function list<T extends ServerRecord = ServerRecord>(options: ListOptions<T>): { reload(): void } {
  const lists = $(options.at ?? '.list')
    .toArray()
    .map((element) => start(element, options));
  const reload = () => lists.forEach((one) => one.reload());
  if (options.search) {
    searched.push(reload);
    registry.doSearch ??= () => searched.forEach((search) => search());
  }
  if (!$(document.body).hasClass('pop') && pulled.push(reload) === 1) {
    globalThis.device?.events.onPullToRefresh(() => pulled.forEach((refresh) => refresh()));
  }
  return { reload };
}
