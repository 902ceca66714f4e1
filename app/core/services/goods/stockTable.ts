import $ from 'jquery';
import { answer } from '../../runtime/callbacks';
import { Lang } from '../../runtime/Lang';
import type { ServerRecord } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { createRows } from '../../ui/rows';
import { getTemplateByID } from '../../ui/templates';
import { VekApiUI } from '../../ui/VekApiUI';
import { addPosSku } from '../cashier/cart';
import { getChannelStocks } from '../cashier/stocks';
import { getChannelID } from '../cashier/store';
import { shareSystemParameter } from '../settings/parameters';
import { rowsOf } from '../../runtime/reading';
import { stock } from './styles';

interface StockOptions {
  /** The id of the style colour whose sizes are shown. */
  stycolver_id?: string;
  /** The row of the goods; its element of the class "stocks" gets the table. */
  el?: string | Element | JQuery;
  /** Rows that are shown in place of the server's. */
  datas?: ServerRecord[];
  /** "1": the table shows the sales from `beg_date` to `end_date`. */
  query_type?: string | number;
  depot_id?: string;
  beg_date?: string;
  end_date?: string;
  /**
   * The templates for a size, for the totals and for the head, in place of the page's and the common ones. In the
   * template of a size a tap on an element of the class "stock-add" adds the size to the open bill.
   */
  tmpl?: string;
  sumtmpl?: string;
  h_html?: string;
  /** More fields that are added up for the totals. */
  sumKey?: string[];
}

interface StockResult {
  datas: ServerRecord[];
  sum: Record<string, number>;
}

const totalled = [
  'kp_stock',
  'mq_stock',
  'qqd_stock',
  'sell_nums',
  'area_kp_stock',
  'dq_sell_nums',
  'bind_stock_nums',
  'getway_nums',
];

const columns = (...contents: string[]) =>
  contents.map((content) => `<div class="ub-f1 tcenter sum-table-col">${content}</div>`).join('');
const figures = ['${SELL_NUMS}', '${KP_STOCK}', '${MQ_STOCK}', '${QQD_STOCK}'];

const noRows = '<div class="nodata">暂无数据</div>';

const templates = {
  head: () => `
    <div class="ub sum-table-item sum-table-head stock-head">
      ${columns(Lang.get('CHI_MA') ?? '尺码', '销售', '可配', '目前', '全渠道', '零售价', '操作')}
    </div>`,
  row: `
    <div class="ub sum-table-item sum-table-list-item stock-item" clothing_id="\${clothing_id}">
      ${columns('${SIZE_NAME}', ...figures, '${SPRICE}')}
      <button if="\${STOCK_YES}" type="button" class="ub-f1 sum-table-col text-accent stock-add" aria-label="加入收银"><i class="icon-add"></i></button>
      <div if="\${STOCK_NO}" class="ub-f1"></div>
    </div>`,
  sum: `<div class="ub sum-table-item sum-table-sumrow">${columns('合计', ...figures, '', '')}</div>`,
};

const numberOf = (row: ServerRecord, field: string) => VekApi.getFloatValue(VekApi.getVal(row, field, '1'));

/** The fields of a row for the templates. A zero becomes an empty cell, which is easier to read. */
function cells(row: ServerRecord): ServerRecord {
  const shown = Object.fromEntries(Object.entries(row).map(([field, value]) => [field, value === 0 ? '' : value]));
  const isInStock = ['kp_stock', 'mq_stock', 'qqd_stock'].some((field) => numberOf(row, field) > 0);
  const [STOCK_YES, STOCK_NO] = isInStock ? ['1', '0'] : ['0', '1'];
  return { ...shown, SELL_NUMS: numberOf(row, 'sell_nums') || '', STOCK_YES, STOCK_NO };
}

const channels = new Map<string, Promise<number | ''>>();

/**
 * The channel of the user's store. All tables of a page need it, so it is loaded once; after a failure the next table
 * tries again.
 */
function ownChannel(): Promise<number | ''> {
  const store = String(VekApi.getLoginUser().DEPARTID);
  const channel = channels.get(store) ?? getChannelID(store);
  channels.set(store, channel);
  void channel.then((id) => id === '' && channels.delete(store));
  return channel;
}

/** Whether clerks may see the stock of the supplying warehouse. */
const showsWarehouse = async () => (await shareSystemParameter('5065', VekApi.getLoginUser().DEPARTID)) === '1';

/** The rows, or the reason why they could not be loaded. */
async function loadRows(options: StockOptions): Promise<ServerRecord[] | string> {
  const { stycolver_id, query_type, beg_date: begDate = '', end_date: endDate = '' } = options;
  const depotId = options.depot_id || VekApi.getLoginUser().DEPARTID;
  // Starts before the request for the sizes, which takes long, so that both run at the same time.
  const channel = ownChannel();
  const { success, msg, data } =
    String(query_type) === '1'
      ? await VekApi.microservice('mira-service-mobile/api/mobile/goods/power/stock', {
          depotId,
          begDate,
          endDate,
          stycolverId: stycolver_id,
        })
      : await stock.getStocks({ depot_id: depotId, begDate, endDate, stycolver_id });
  if (!success) return msg || '查询库存失败';
  const rows = rowsOf(data);
  const skus = rows.map((row) => String(VekApi.getVal(row, 'clothing_id', true)));
  const id = await channel;
  const stocks = id === '' ? undefined : await getChannelStocks(skus, null, String(id));
  return rows.map((row, at) => ({ ...row, qqd_stock: stocks?.getStock(skus[at])?.organ_nums ?? '' }));
}

/** Taps in the table: one adds a size to the open bill, others show where else the size is in stock. */
function bindTaps(list: JQuery, stycolver_id?: string): void {
  const open = (name: string, title: string, params: object) =>
    VekApiUI.openWindow('base', name, { title, content: `html/style/${name}`, ...params });
  const onTap = (selector: string, act: (clothing_id: string, cell: Element) => unknown) =>
    list.find(selector).on('click', (event) => {
      // Otherwise the tap would also count for the row of the goods around the table.
      event.stopPropagation();
      act(event.currentTarget.closest('.stock-item')?.getAttribute('clothing_id') ?? '', event.currentTarget);
    });
  onTap('.stock-add', (clothing_id) => addPosSku(clothing_id));
  onTap('.city_kq_stock', (clothing_id) => open('clothing_area_stock', '同城库存', { clothing_id }));
  onTap('.bind_kq_stock_nums', (clothing_id, cell) =>
    open('clothing_depot_stock', '仓库可配', { clothing_id, size_id: cell.getAttribute('size_id'), style_id: stycolver_id }),
  );
}

async function place(
  box: JQuery,
  rows: HTMLElement[],
  total: HTMLElement[],
  { h_html, stycolver_id }: StockOptions,
  hasWarehouse: Promise<boolean> | false,
): Promise<void> {
  let list = box.find('.stock-list');
  if (!list.length) list = $('<div class="stock-list">').appendTo(box.addClass('sum-table'));
  if (!box.find('.stock-head').length) list.before($(h_html || getTemplateByID('stock-head-tmpl') || templates.head()));
  list.empty().append(rows.length ? [...rows, ...total] : $(noRows));
  if (rows.length) box.attr('state', 1);
  bindTaps(list, stycolver_id);
  const warehouse = box.find('.bind_stock_nums, .getway_nums').addClass('dn');
  if (await hasWarehouse) warehouse.removeClass('dn');
}

/** A failure must not look like "no data": the clerk would tell the customer that the goods are sold out. */
function showFailure(row: JQuery, reason: string, retry: () => unknown): void {
  const again = $('<button type="button" class="btn soft small">重试</button>').one('click', () => void retry());
  row.find('.stocks').addClass('sum-table').empty().append($('<div class="nodata failed">').text(reason).append(again));
}

/**
 * Shows the stock of a style colour by size in the row of the goods. A table that is already there stays as it is. With
 * `callback` nothing is drawn: it gets the rows, their totals and the markup of both. Otherwise `done` is called when
 * its rows are there.
 */
export async function getStockHtml(
  options: StockOptions | string,
  callback?: ((result: StockResult, rows: string, total: string) => unknown) | null,
  done?: (() => unknown) | null,
): Promise<StockResult | undefined> {
  const given: StockOptions = typeof options === 'string' ? { stycolver_id: options } : options;
  const row = $((given.el ?? []) as string);
  if (row.attr('_stock') === '1') {
    answer(done);
    return undefined;
  }
  const tmpl = given.tmpl || getTemplateByID('stock-tmpl') || templates.row;
  const hasWarehouse = /bind_stock_nums|getway_nums/.test(tmpl) && showsWarehouse();
  const loaded = given.datas ?? (await loadRows(given));
  row.find('.stocks > .failed').remove();
  if (typeof loaded === 'string') {
    if (!callback && row.length) return void showFailure(row, loaded, () => getStockHtml(given, null, done));
    void VekApiUI.showToast(loaded);
  }
  const datas = typeof loaded === 'string' ? [] : loaded;
  const total = (field: string) => datas.reduce((sum, each) => VekApi.getFloatValue(sum + numberOf(each, field)), 0);
  const sum = Object.fromEntries([...totalled, ...(given.sumKey ?? [])].map((field) => [field, total(field)]));

  const rows = createRows(tmpl, datas, cells);
  const totals = createRows(given.sumtmpl || getTemplateByID('stock-sum-tmpl') || templates.sum, [sum], cells);
  if (rows.length) row.attr('_stock', 1);
  const markup = (elements: HTMLElement[]) => elements.map(({ outerHTML }) => outerHTML).join('');
  if (callback) {
    answer(callback, { datas, sum }, markup(rows) || noRows, markup(totals));
  } else {
    // Only the column of the warehouse waits for its setting.
    void place(row.find('.stocks'), rows, totals, given, hasWarehouse);
    answer(done);
  }
  return { datas, sum };
}
