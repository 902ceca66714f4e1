import $ from 'jquery';
import type { RequestResult } from '../../runtime/types';
import { Vek } from '../../runtime/Vek';
import { VekApi } from '../../runtime/VekApi';
import { html, Markup } from '../../ui/html';
import { VekApiUI } from '../../ui/VekApiUI';

/** The content for a list: markup or elements. False if the page has drawn the rows itself. */
type Content = Markup | '' | false | null | undefined | JQuery | Element[];

interface Drawing {
  rows(rows: any, paged?: any): Content;
  /** The content of a list without rows. `failed` is the result if the rows could not be loaded. */
  empty(failed?: RequestResult): Content;
  each?: ((row: HTMLElement) => void) | null;
}

/** The latest load of each list. Answers to earlier loads are ignored. */
const loads = new WeakMap<Element, object>();
/** The list that was loaded or shown last. The page's single paging flag is about this list. */
let current: Element | undefined;

/** Makes a list ignore the answer of a load that is still under way. */
const dropLoad = (list: Element): void => void loads.delete(list);

/** Whether more pages of a list can be loaded. */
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

/** Keeps the first page's result with the list. Later pages replace the rows in this result. */
function keep(list: Element, page: number, paged: any, rows: any): any {
  const first = page > 1 && $.data(list, 'pageResult');
  const kept = Vek.isObject(first) ? Object.assign(first, { PAGEINDEX: page, data: rows }) : paged;
  list.setAttribute('pageIndex', String(page));
  $.data(list, 'pageResult', kept);
  if (page === 1) $.data(list, 'total', Vek.getVal(paged, 'total', '1'));
  return kept;
}

/** Loads one page of a list and draws it. Undefined if another load of the same list has begun meanwhile. */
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
 * Loads one page of a list and draws it; to show a whole list, `list` is simpler. The caller puts the paging into
 * `datas` and turns the rows into markup in `itemHtmlCall`. Pass rows that are known already as `listData`.
 * `loader_call` sends the request in another way than `invoke`.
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
 * Loads the list of a tab that is shown: always if the tab `zhxtab` is marked as chosen, otherwise only if the list has
 * never been loaded.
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

/** Makes the lists load again the next time their tabs are shown. */
export function clearVekLoadData(list: string | Element | Element[] | JQuery): void {
  $(list as Element[]).removeData('pageResult');
}
