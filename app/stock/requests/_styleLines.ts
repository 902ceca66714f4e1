import { $, definePage, html, type Markup, type ServerRecord, Vek } from 'core';
import { failureBlock, list, money, number, onceInSight, request, rowsOf, text } from 'kit';
import { whenLeft } from '../shared/fields';
import { loadMatrix, type SizeMatrix, withoutCode } from '../shared/matrix';
import { bindQuantities, savedText } from '../shared/quantities';
import { type Params, read } from '../shared/changes';
import { isOfColor, type StockPane } from './_stocks';
import markup from './_styleLines.html';

interface StyleLinesOptions {
  p0670_id: string;
  service: string;
  /** The parameters besides the bill's key and the paging. */
  query?: Params;
  /** The codes of the services for the column heads and for the colours. */
  codes: { heads: string; colors: string };
  stocks: StockPane[];
  /** Whether the places are known whose stocks are asked for. Once they are, `askStocks` loads what is missing. */
  knowsPlaces: () => boolean;
  /** Whether lines show their sell code. */
  hasSellCode?: boolean;
  /** Saves a quantity. False after a failure, which is shown. */
  save: (sku: Params, quantity: number) => Promise<boolean>;
}

export interface StyleLines {
  /** Reads the lines anew, once nobody is typing there. */
  refresh(): void;
  /**
   * Loads the stocks that the clerk looks at and that are still missing. With `isAnew` all are loaded again, because they are now
   * those of another place.
   */
  askStocks(isAnew?: boolean): void;
  /** Shows a line with another sell code. Its quantities stay. */
  setSellCode(line: ServerRecord, code: string, name: string): void;
  /** How many lines of the same style and version are shown. */
  countOf(line: ServerRecord): number;
}

export const keysOf = (line: ServerRecord) => ({
  style_id: text(line, 'STYLE_ID'),
  stylever_id: text(line, 'STYLEVER_ID'),
  sell_code: text(line, 'SELL_CODE'),
});

const lineOf = (element: Element) => $(element).closest('.line');
const recordIn = (element: Element): ServerRecord => lineOf(element).data('record');

/** A table with a row for each colour and a column for each size. */
function table({ columns, rows }: SizeMatrix, cell: (color: ServerRecord, key: string, size: ServerRecord) => Markup): Markup {
  const heads = [...columns.values()].map((size) => html`<div>${text(size, 'SIZE_NAME')}</div>`);
  const body = rows.map((color) => {
    const name = withoutCode(text(color, 'COLOR_NAME'), text(color, 'COLOR_ID'));
    const cells = [...columns].map(([key, size]) => html`<div>${cell(color, key, size)}</div>`);
    return html`<div class="table-row"><div class="fixed-cell-left">${name}</div>${cells}</div>`;
  });
  return html`<div class="table-main-con"><div class="cust-table matrix">
    <div class="table-head"><div class="table-row"><div class="fixed-cell-left">颜色</div>${heads}</div></div>
    <div class="table-body">${body}</div>
  </div></div>`;
}

function quantityTable(matrix: SizeMatrix): Markup {
  return table(matrix, (color, key, size) => {
    // A colour that doesn't come in this size has no field for it.
    if (!Vek.isNumber(text(color, key))) return html``;
    const [color_id, size_id] = [text(color, 'COLOR_ID'), text(size, 'SIZE_ID')];
    const label = `${withoutCode(text(color, 'COLOR_NAME'), color_id)} ${text(size, 'SIZE_NAME')}`;
    return html`<input class="ipt quantity" inputmode="numeric" enterkeyhint="done" value="${number(color, key) || ''}"
      color_id="${color_id}" size_id="${size_id}" aria-label="${label}">`;
  });
}

function stockTable(matrix: SizeMatrix, stocks: ServerRecord[]): Markup {
  const stockOf = (color: ServerRecord) =>
    stocks.find((stock) => isOfColor(stock, text(color, 'COLOR_ID'), text(color, 'COLOR_NAME')));
  return table(matrix, (color, key) => html`${number(stockOf(color), key) || ''}`);
}

/**
 * The styles on a bill in the page's `<div class="list cards"></div>`, a few at a time. The lines of each newly loaded page are
 * open, and those before it are folded. An open line loads its sizes when it comes into sight, and stocks when the clerk looks at
 * them. Where lines show their sell code, a tap on a style's description runs the page's `onStyleInfoClick`.
 */
export function styleLines(options: StyleLinesOptions): StyleLines {
  const { p0670_id, service, codes, stocks, knowsPlaces, hasSellCode, save } = options;
  const matrices = new WeakMap<Element, SizeMatrix>();
  /** The keys of folded lines, so that these stay folded when they are drawn anew. */
  const folded = new Set<string>();
  let pages = 0;
  $(document.body).append(markup);

  async function loadSizes(line: HTMLElement): Promise<void> {
    const pane = $(line).find('.panes > :first');
    if (pane.hasClass('loading')) return;
    pane.addClass('loading').text('正在加载');
    const matrix = await loadMatrix({ p0670_id, ...keysOf(recordIn(line)) }, codes, '获取申请单商品列表失败');
    pane.removeClass('loading').empty();
    if (typeof matrix === 'string') {
      pane.append(failureBlock('nodata failed', { msg: matrix }, () => loadSizes(line)));
      return;
    }
    matrices.set(line, matrix);
    pane.append(quantityTable(matrix));
    void loadStock(line);
  }

  /** Fills the pane that the clerk looks at, if it shows stocks. */
  async function loadStock(line: HTMLElement): Promise<void> {
    const pane = $(line).find('.panes > .active');
    const stock = stocks[pane.index() - 1];
    if (!stock || !matrices.has(line) || pane.data('asked') || !knowsPlaces()) return;
    const { service: code, query: ask, failed, takes = () => true } = stock;
    const asked = {};
    pane.data('asked', asked).addClass('loading').text('正在加载');
    const { success, msg, data } = await request(code, ask(keysOf(recordIn(line))));
    // Another place may have been chosen meanwhile, whose stocks differ.
    if (pane.data('asked') !== asked) return;
    pane.removeClass('loading').empty();
    const rows = success ? rowsOf(data).filter(takes) : [];
    if (!rows.length) pane.removeData('asked');
    if (success) pane.append(stockTable(matrices.get(line)!, rows));
    else pane.append(failureBlock('nodata failed', { msg: msg || failed }, () => loadStock(line)));
  }

  const inSight = onceInSight(loadSizes);
  const idOf = (line: HTMLElement) => JSON.stringify(keysOf(recordIn(line)));

  function open(line: HTMLElement, isOpen: boolean): void {
    $(line).toggleClass('open', isOpen).find('.slide-ico').toggleClass('dw', isOpen);
    if (isOpen) folded.delete(idOf(line));
    else folded.add(idOf(line));
    if (isOpen && !matrices.get(line)?.rows.length) inSight.observe(line);
    else inSight.unobserve(line);
  }

  const tabs = ['申请数量', ...stocks.map(({ name }) => name)];
  const first = (at: number) => (at ? '' : 'active');
  const sellName = (line: ServerRecord) => withoutCode(text(line, 'SELL_NAME'), text(line, 'SELL_CODE')) || '发货类型';

  const lines = list({
    service: (asked) => read(service, asked),
    query: ({ start, end }) => ({ ...options.query, p0670_id, start, end }),
    pageSize: 5,
    empty: '暂无数据，点击重新获取',
    fields: (line) => ({
      version: text(line, 'STYLEVER_ID') === '0' ? '' : text(line, 'STYLEVER_NAME'),
      price: money(number(line, 'BILLSUB_SPRICE')),
      sum: money(number(line, 'BILLSUB_SSUM')),
      sellName: hasSellCode && sellName(line),
      tabs: html`${tabs.map((name, at) => html`<div class="common-tab ${first(at)}" tap="onPaneClick">${name}</div>`)}`,
      panes: html`${tabs.map((_, at) => html`<div class="${first(at)}"></div>`)}`,
    }),
    loaded({ list: place, rows, page }) {
      $(place).children('.nodata').attr('tap', 'reloadLines');
      if (hasSellCode) $(place).find('.row-main').attr('tap', 'onStyleInfoClick');
      const isNext = page > pages;
      pages = Math.max(page, pages);
      for (const line of $(place).find<HTMLElement>('.line')) {
        if (rows.includes(recordIn(line))) open(line, isNext || !folded.has(idOf(line)));
        // A line in which somebody is typing stays open.
        else if (isNext && !line.matches(':focus-within')) open(line, false);
      }
    },
  });

  const cellOf = (field: HTMLInputElement) => ({
    color_id: field.getAttribute('color_id')!,
    size_id: field.getAttribute('size_id')!,
  });

  bindQuantities('.list', {
    save(nums, field, line) {
      const keys = keysOf(line);
      const { color_id, size_id } = cellOf(field);
      const clothing_id = keys.style_id + color_id + size_id + keys.stylever_id;
      return save({ p0670_id, color_id, size_id, ...keys, clothing_id }, nums);
    },
    saved(field, _change, line) {
      const card = lineOf(field);
      const fields = card.find<HTMLInputElement>('.quantity').toArray();
      const nums = fields.reduce((sum, one) => sum + Number(savedText(one)), 0);
      card.find('.line-nums').text(nums);
      card.find('.line-sum').text(money(Vek.getFloatValue(nums * number(line, 'BILLSUB_SPRICE'))));
    },
  });

  definePage({
    toggleLine(_: ServerRecord, element: HTMLElement) {
      const line = lineOf(element)[0]!;
      open(line, !line.classList.contains('open'));
    },
    reloadLines: () => lines.reload(),
    onPaneClick(_: ServerRecord, tab: HTMLElement) {
      const pane = lineOf(tab).find('.panes').children().eq($(tab).index());
      $(tab).add(pane).addClass('active').siblings('.active').removeClass('active');
      void loadStock(lineOf(tab)[0]!);
    },
  });

  return {
    refresh: () => whenLeft('.list', lines.refresh),

    askStocks(isAnew) {
      if (isAnew) $('.list .panes > :not(:first-child)').removeData('asked').empty();
      for (const line of $('.line.open')) void loadStock(line);
    },

    setSellCode(line, code, name) {
      Object.assign(line, { SELL_CODE: code, SELL_NAME: name });
      $('.line')
        .filter((_, element) => recordIn(element) === line)
        .find('.sell-name')
        .text(sellName(line));
    },

    countOf: (line) =>
      lines.records().filter((one) => ['STYLE_ID', 'STYLEVER_ID'].every((name) => text(one, name) === text(line, name))).length,
  };
}
