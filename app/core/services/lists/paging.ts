import $ from 'jquery';
import type { RequestResult } from '../../runtime/types';
import { Vek } from '../../runtime/Vek';
import { VekApi } from '../../runtime/VekApi';
import { html, Markup } from '../../ui/html';
import { VekApiUI } from '../../ui/VekApiUI';

/** What goes into a list: markup, elements, or false when the page has drawn the rows itself. */
type Content = Markup | '' | false | null | undefined | JQuery | Element[];

interface Drawing {
  rows(rows: any, paged?: any): Content;
  /** What a first page without rows shows; `failed` when it could not be loaded. */
  empty(failed?: RequestResult): Content;
  each?: ((row: HTMLElement) => void) | null;
}

/** The latest load of each list: the answer of an earlier one comes too late. */
const loads = new WeakMap<Element, object>();
/** The list that was loaded or shown last: the page's one paging flag speaks of it. */
let current: Element | undefined;

/** A load that is under way draws nothing any more. */
const dropLoad = (list: Element): void => void loads.delete(list);

/** Whether a list has more pages than were loaded. */
const hasMore = (list: Element): boolean =>
  Number(list.getAttribute('pageIndex')) < Vek.getFloatValue(Vek.getVal($.data(list, 'pageResult'), 'PAGECOUNT', '1'));

const nodesOf = (content: Content) =>
  $(
    (content instanceof Markup || typeof content === 'string'
      ? $.parseHTML(String(html`${content}`))
      : content || []) as HTMLElement[],
  );

function draw(list: Element, page: number, content: Content, drawing: Drawing, failed?: RequestResult): void {
  if (content === false) return;
  const nodes = nodesOf(content);
  if (page === 1 && !nodes.length) {
    list.setAttribute('pageIndex', '1');
    if (current === list) VekApiUI.hideLoadMore = true;
    const instead = nodesOf(drawing.empty(failed));
    $(list).empty().append(instead);
    return;
  }
  nodes
    .filter('*')
    .attr('page', page)
    .each((_, row) => void drawing.each?.(row));
  if (page === 1) $(list).empty();
  $(list).append(nodes);
}

/** The first page's result stays with the list; later pages bring their rows into it. */
function keep(list: Element, page: number, paged: any, rows: any): any {
  const first = page > 1 && $.data(list, 'pageResult');
  const kept = Vek.isObject(first) ? Object.assign(first, { PAGEINDEX: page, data: rows }) : paged;
  list.setAttribute('pageIndex', String(page));
  $.data(list, 'pageResult', kept);
  if (page === 1) $.data(list, 'total', Vek.getVal(paged, 'total', '1'));
  return kept;
}

/** Loads one page of a list and draws it. Undefined when another load of the list has taken its place. */
async function loadPage(
  list: Element,
  page: number,
  ask: () => Promise<RequestResult>,
  drawing: Drawing,
): Promise<RequestResult | undefined> {
  const load = {};
  loads.set(list, load);
  current = list;
  VekApiUI.hideLoadMore = true;
  if (page === 1) $.removeData(list, 'pageResult');
  const result = await ask();
  if (loads.get(list) !== load) return undefined;
  const paged = result.success ? Vek.getJson(result.data) : {};
  const rows = Array.isArray(paged) ? paged : (paged.DATA ?? paged.data);
  const kept = result.success && keep(list, page, paged, rows);
  if (current === list) VekApiUI.hideLoadMore = !hasMore(list);
  const content = Array.isArray(rows) || Vek.isObject(rows) ? drawing.rows(rows, kept) : '';
  draw(list, page, content, drawing, result.success ? undefined : result);
  return result;
}

const failureOf = (result: RequestResult): string => result.error || result.msg || '查询数据失败';

/**
 * Loads one page of a list and draws it; `list` is the short way to a whole list. The page puts its paging into `datas`
 * and turns the rows into markup in `itemHtmlCall`. Rows at hand go in as `listData`, and `loader_call` may ask in
 * another way than `invoke` does.
 */
export async function doGetListData(
  el: string | Element | JQuery,
  page: number | string,
  listData?: any[] | null,
  method?: string | null,
  datas?: Record<string, any> | null,
  itemHtmlCall?: Drawing['rows'] | null,
  fail_call?: ((message: string) => void) | null,
  loader_call?: ((complete: (result: RequestResult) => void) => unknown) | null,
  nodata?: Content | (() => Content),
  finish_call?: (() => void) | null,
  call_item?: Drawing['each'],
): Promise<void> {
  const list = $(el as Element)[0];
  if (!list) return;
  const index = Math.max(1, Math.trunc(Vek.isNumber(page) ? Number(page) : 1));
  const drawing: Drawing = {
    rows: (rows, paged) => itemHtmlCall?.(rows, paged),
    empty: () => (typeof nodata === 'function' ? nodata() : nodata || html`<div class="nodata">暂无数据</div>`),
    each: call_item,
  };
  let result: RequestResult | undefined;
  if (Array.isArray(listData) || (!method && !loader_call)) {
    dropLoad(list);
    current = list;
    draw(list, index, listData && drawing.rows(listData), drawing);
  } else {
    VekApiUI.loader.show();
    const ask = loader_call
      ? () => new Promise<RequestResult>((answer) => void loader_call(answer))
      : () => VekApi.invoke(method!, datas);
    result = await loadPage(list, index, ask, drawing);
    if (!result) return;
  }
  finish_call?.();
  VekApiUI.loader.hide(100);
  if (!result || result.success) return;
  if (fail_call) fail_call(failureOf(result));
  else void VekApiUI.showToast(failureOf(result));
}

/**
 * Loads a tab's list when the tab is shown: always for the tab that is marked as chosen, otherwise when nothing was
 * loaded yet.
 */
export function checkLoadData(
  list: string | Element | JQuery,
  call: (list: any) => void,
  zhxtab?: string | Element | JQuery,
): void {
  const element = $(list as Element)[0];
  if (!element) return;
  current = element;
  if ($((zhxtab ?? []) as Element).hasClass('active')) {
    VekApiUI.loader.show();
    return call(list);
  }
  const kept = $.data(element, 'pageResult');
  VekApiUI.hideLoadMore = !hasMore(element);
  const isLoaded = Array.isArray(kept) ? kept.length : Vek.getFloatValue(Vek.getVal(kept, 'PAGECOUNT', '1'));
  if (!isLoaded) call(list);
}

/** The lists are loaded again when their tabs are shown next. */
export function clearVekLoadData(list: string | Element | Element[] | JQuery): void {
  $(list as Element[]).removeData('pageResult');
}
