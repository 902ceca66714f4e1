/*
 * Shows a searchable, sortable list of goods with the stock totals that belong to it. Searching,
 * pulling, filtering, scanning and logging in all end in refresh(), which builds one query from
 * the module's search text and filter and gives it to both the list and the totals. Editions
 * replace single methods of the page, such as the first sort order or the sales period, so these
 * are called through the page object.
 */
import { $, Brel, definePage, onLoginListener, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { figure, list, money, onPull, record, request, sortBar, text } from 'kit';
import { styleOperations } from '../../shared/buttons';
import { goodsFields, onAreaStock, togglePanel } from '../../shared/goodsRow';
import type { SalesPeriod } from '../../shared/salesPeriod';
import { takeSearchText } from '../../shared/searchBox';

let searchText = '';
let filter: ServerRecord = {
  stock_query: '',
  user_concern: '',
  brandGroup: '',
  brandGroupSub: '',
  year: '',
  month: '',
  category: '',
  sort: '',
  sex: '',
  kind: '',
  styleClass: '',
  styleClassSub: '',
};

/** The goods tab: the store's style colours, each opening into its buttons and its stock. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    onPull(() => page.doSearch());
    sortBar({
      heads: { 库存: '0', 吊牌价: '1', 年份: '2', 销量: '3' },
      by: page.getFirstSort(),
      keptAs: 'index_style_order',
      changed: () => page.doSearch(),
    });
    // The first load takes over the search key of the opener, if there is one.
    page.doSearch(device.page.params.key);
  },

  // A key of the heads above, here stock. An edition that returns '3' starts with sales instead.
  getFirstSort: (): string => '0',

  /** The period whose sales count; undefined when it can't be read. */
  getQueryDateRange: async (): Promise<SalesPeriod | undefined> => ({}),

  doSearch(key?: string) {
    searchText = takeSearchText(key, { inCapitals: true });
    page.refresh();
  },

  refresh() {
    const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    // Copied once per refresh, so later pages of the list keep the conditions of its first page
    // even if the search text or filter changes meanwhile.
    const query = { user_id, depot_id, styname: searchText, ...filter };
    list({
      service: page.askGoods,
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, sort }) => ({
        pageindex,
        pagesize,
        order_by: sort.by,
        order_type: sort.raise,
        ...query,
      }),
      // A missing stock or sales figure is shown as a dash, while the text '0' isn't empty and
      // stays.
      fields: (goods) => ({
        ...goodsFields(goods),
        price: money(text(goods, 'stycolver_jprice')),
        free: text(goods, 'kp_stock') || '-',
        sold: text(goods, 'sale_num') || '-',
      }),
    });
    record({
      service: page.askFigures,
      query,
      at: '.stock-figures',
      row: 'figures',
      empty: '',
      fields: (sums) => Object.fromEntries(['STOCK_NUM', 'SKU_NUM'].map((name) => [name, figure(text(sums, name))])),
    });
  },

  async askGoods(params: object): Promise<RequestResult> {
    const period = await page.getQueryDateRange();
    // An unreadable period counts as a failure, and no goods are requested. The default period {}
    // is different: it passes, with both dates sent as ''.
    if (!period) return { success: false, msg: '', data: undefined };
    const { begDate = '', endDate = '' } = period;
    return request('keloBrelService.clothing.PageQueryClothingListService', { ...params, begDate, endDate });
  },

  async askFigures(params: object): Promise<RequestResult> {
    const result = await request('keloBrelService.clothing.QueryClothingStockNumsService', params);
    // Gives a failure without a message of its own some words to show.
    return { ...result, msg: result.msg || '获取商品库存数失败' };
  },

  async chooseFilter() {
    const chosen = await VekApiUI.ask({
      url: 'html/style/search_filter',
      name: 'styleSearchFilter',
      eventName: 'onstyleSearchFilterChoosed',
      params: { filters: filter },
    });
    // Anything but an object means that no filter was chosen, and the old one stays. A chosen
    // filter replaces the old one as a whole.
    if (!VekApi.isObject(chosen)) return;
    filter = chosen;
    // The button is marked as soon as one value isn't empty. The text '0' counts as set.
    $('.filter-btn').toggleClass('active', Object.values(filter).some(Boolean));
    page.refresh();
  },

  stockSlideCall: (goods: ServerRecord, row: HTMLElement): Promise<void> => togglePanel(goods, row, page.getQueryDateRange),
  onStyleOpClick: styleOperations(),
  onAreaStock,

  /** Called when the main window has scanned a code. */
  async getScanner(code: string) {
    // The scanned code is first turned into what the search understands, and then searched like
    // typed text.
    page.doSearch(await VekApi.style.getInfoByClothingID(code));
  },

  /** Called after a login: a manager has other buttons than a clerk. */
  onUserlog() {
    // The buttons kept from the previous user must go before the rows are drawn again.
    Brel._d_.StyleOpBtnsHtml = '';
    page.refresh();
  },
});
