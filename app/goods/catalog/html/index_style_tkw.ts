/*
 * Lists the styles of one store by kind, lets the user recommend them, and opens the manual of a
 * style. Everything depends on the store: a store's user has her own, while others must choose one
 * before anything is listed. The module's kind, store and goods filter are changed by the tabs and
 * dialogs, and each change ends in refresh(), which builds the query anew. Printed codes take
 * another path: they are read into a SKU and lead to openManual() without touching the list.
 */
import {
  $,
  Brel,
  byRole,
  definePage,
  getClerkID,
  isStoreUser,
  onLoginListener,
  type RequestResult,
  type ServerRecord,
  VekApi,
  VekApiUI,
} from 'core';
import { covered, isInFront, list, type Loaded, money, number, onPull, request, sortBar, text } from 'kit';
import { feature } from '../_featuring';
import { isPrintedCode, readPrintedCode, type Sku } from '../_printedCode';
import { scanCode, searchBox, takeSearchText } from '../../shared/searchBox';
import * as selection from '../_selection';

const bestSellers = 'month_sale_hot';
/**
 * Tab names and the type sent for each. An empty type asks for all styles, and the best sellers
 * come from a service of their own.
 */
const kinds = { 全部: '', 本日主推款: '0', 本月主推款: '2', 本月热销款: bestSellers };

let kind = '';
let chosenStore: ServerRecord = {};
let goodsFilter: ServerRecord = {};
/** Whether the page was refreshed before. At the first time nobody is told that no store is chosen. */
let hasRefreshed = false;

const isFeatured = () => kind === '0' || kind === '2';
/** Whether the user has set a filter. Leaving out gifts is the default, and doesn't count. */
const isFiltered = () => Object.entries(goodsFilter).some(([code, value]) => (code === 'isGift' ? value !== '0' : value));
/**
 * For a store's user the login decides, and chosenStore is ignored. For others this is {} until a
 * store is chosen, so storeId() is then empty.
 */
const storeFilter = (): ServerRecord => (isStoreUser() ? { depot_ids: VekApi.getLoginUser().DEPARTID } : chosenStore);
const storeId = () => text(storeFilter(), 'depot_ids');

function checkStore(): boolean {
  if (!storeId()) void VekApiUI.showToast('请选择店铺');
  return Boolean(storeId());
}

const showStoreName = (name: string) =>
  void VekApiUI.callFunction(device.page.window, '', 'changeSubTitle', [device.page.frame, name]);

/** This edition's goods tab, which replaces the common one: a store's styles, and who is to recommend them. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
    onPull(page.refresh);
    sortBar({ heads: { 库存: '1', 销量: '2', 年份: '3' }, keptAs: 'index_style_order', changed: page.refresh });
    const fixed = text(device.page.params, 'type');
    // An opener that names a known type gets just that kind, without tabs. An unknown type falls
    // through to the tabs.
    if (fixed && Object.values(kinds).includes(fixed)) return page.showKind(fixed);
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: Object.entries(kinds).map(([name, type]) => ({ name, type })),
      onTabClick: (_tab, _pane, { type }) => page.showKind(type),
    });
  },

  showKind(type: string) {
    kind = type;
    // The best sellers come in their own order, so there is nothing to sort.
    $('.sort-bar').toggleClass('dn', kind === bestSellers);
    page.refresh();
  },

  doSearch(key?: string) {
    // Sets the search text, which refresh() reads back by calling takeSearchText() without a key.
    takeSearchText(key);
    page.refresh();
  },

  refresh() {
    // isFirst has to be read before hasRefreshed is set, or the hint about the missing store would
    // appear on the first opening.
    const [check_name, isFirst] = [takeSearchText(), !hasRefreshed];
    hasRefreshed = true;
    $(document.body).toggleClass('in-store', isStoreUser());
    $('.store-btn').toggleClass('dn', isStoreUser()).toggleClass('active', !storeId());
    $('.filter-btn').toggleClass('active', isFiltered());
    $('.list-title').addClass('dn');
    // Choosing ends here, because the chosen rows are about to be replaced.
    selection.turn(false);
    if (!storeId()) {
      // The element is replaced, so that a reply that is still on its way isn't shown.
      $('.list').replaceWith('<div class="list choosable"></div>');
      $(
        '<div class="nodata">还没有选择店铺<button type="button" class="btn soft" tap="chooseStore">选择店铺</button></div>',
      ).appendTo('.list');
      if (!isFirst) checkStore();
      // No list is loaded on this path, so the end of the refresh is reported from here, after a
      // short delay.
      return void setTimeout(() => device.events.refreshed(), 800);
    }
    if (!getClerkID()) return;
    $('.list').attr({ manager: '0', type: kind });
    // Later parts win. Gifts are left out by isGift 0 unless the goods filter says otherwise: with
    // { isGift: '1' } in it, '1' is sent. The type comes last, so no filter can change it.
    const scope = { ...Brel.getDepotV2Query(), ...storeFilter(), isGift: 0, ...goodsFilter, type: kind };
    list({
      service: page.askStyles,
      row: 'style',
      pageSize: 15,
      query: (asked) => ({
        pageindex: kind === bestSellers ? 1 : asked.page,
        pagesize: asked.size,
        order_column: asked.sort.by,
        order_type: asked.sort.raise,
        check_name,
        ...scope,
      }),
      fields: page.fieldsOf,
      loaded: page.showTotal,
    });
  },

  /** A clerk sees the styles that were given to her, a manager those of the whole store. */
  async askStyles(params: ServerRecord): Promise<RequestResult> {
    const ask = (isManager: boolean) => {
      $('.list').attr('manager', isManager ? '1' : '0');
      if (params.type === bestSellers) return request('MiraBrelService.clothing.QueryHotStyleService', params);
      // The clerk's id is added only for a kind other than all, in a store, for someone who isn't
      // a manager. Type '0' asked by a clerk gets clerk_id; type '' doesn't. In the other cases a
      // false or empty value is spread, which adds nothing.
      const own = params.type && isStoreUser() && !isManager && { clerk_id: params.user_id };
      return request('MiraBrelService.clothing.QueryClothingListService', { ...params, ...own });
    };
    // Outside a store there is no role to look up, and the styles are asked for without a clerk.
    return isStoreUser() ? byRole(ask) : ask(false);
  },

  fieldsOf: (style: ServerRecord) => ({
    picture: text(style, 'style_img', 'stycolver_img', 'clothing_img'),
    price: money(number(style, 'style_jprice')),
    hasStock: text(style, 'depot_stock') !== '',
    day_sale_num: number(style, 'day_sale_num'),
    month_sale_num: number(style, 'month_sale_num'),
    all_sale_num: number(style, 'all_sale_num'),
    isFeatured: isFeatured(),
  }),

  showTotal({ rows, total }: Loaded<ServerRecord>) {
    if (rows.length) $('.list-title').removeClass('dn');
    // For the best sellers the rows received are counted, for other kinds the total that the reply
    // gives.
    $('.total').text(kind === bestSellers ? `销量前 ${rows.length} 款` : `共 ${total} 款`);
    selection.recount();
  },

  onRowClick(style: ServerRecord, row: HTMLElement) {
    if (selection.isOn()) selection.toggleRow(row);
    else void page.openManual({ style_id: text(style, 'style_id'), color_id: '', size_id: '' });
  },

  toggleChoosing: () => selection.turn(!selection.isOn()),
  chooseAll: selection.toggleAll,

  async featureOne(style: ServerRecord) {
    if (await feature([text(style, 'style_id')], storeId())) page.refresh();
  },

  async featureChosen() {
    const ids = selection.styleIds();
    if (!ids.length) void VekApiUI.showToast('请先选择商品');
    else if (await feature(ids, storeId())) page.refresh();
  },

  async showClerks(style: ServerRecord) {
    const hasChanged = await VekApiUI.ask({
      url: 'html/popover/index_style_main_clerk',
      name: 'index_style_main_clerk',
      eventName: 'onstyleMainClerkChange',
      params: { style_id: text(style, 'style_id'), type: kind, depot_id: storeId() },
    });
    // Only an explicit true reloads the list; closing the popover without a change leaves it
    // alone.
    if (hasChanged === true) page.refresh();
  },

  chooseStore() {
    // The earlier choice is passed back in, so that the dialog can start from it.
    void Brel.chooseDepotV2({ single: '1', ...chosenStore }, (filter: ServerRecord, stores: ServerRecord) => {
      // The dialog gives the store's other number as depot_user_ids. It is kept under
      // depot_user_id, where openManual() looks for it.
      chosenStore = { ...filter, depot_user_id: text(stores, 'depot_user_ids') };
      showStoreName(text(stores, 'depot_names'));
      page.refresh();
    });
  },

  async chooseFilter() {
    if (!checkStore()) return;
    const chosen = await VekApiUI.ask({
      url: 'html/main/index_style_filter',
      name: 'styleSearchFilter',
      eventName: 'onstyleSearchFilterChoosed',
      params: {
        filters: { isGift: '0', ...goodsFilter },
        depot_filters: storeFilter(),
        hideFilter: { styleClass: '1', stylesubClass: '1' },
      },
    });
    if (!VekApi.isObject(chosen)) return;
    goodsFilter = chosen;
    page.refresh();
  },

  /** Called when something was typed. A hand scanner types its codes into the box, too. */
  onTyped(typed: string) {
    const code = typed.trim();
    // Ordinary typing is left alone; only a complete printed code is acted upon at once.
    if (!isPrintedCode(code)) return;
    // Empties the box, so that the code doesn't remain as the search text of the next refresh.
    takeSearchText('');
    void page.getPrintCode(code);
  },

  scan() {
    searchBox().trigger('focus');
    scanCode(page.getScanner);
  },

  getScanner: (code: string): void => void page.getPrintCode(code),

  /** `isFromHome`: the code was scanned from the home tab's menu, which opens only the manual. */
  async getPrintCode(code = '', isFromHome?: boolean) {
    // A printed code opens the manual if a SKU can be read from it. Any other code is searched for
    // in the list, except from the home tab, where a toast says that it is unknown.
    if (isPrintedCode(code)) {
      const sku = await readPrintedCode(code);
      if (sku) await page.openManual(sku, isFromHome === true);
    } else if (isFromHome === true) void VekApiUI.showToast('系统无此条码信息', null, 1500, 'middle', true);
    else page.doSearch(code);
  },

  async openManual(sku: Sku, justScan = false) {
    // A mere scan may open the manual without a store; from the list a store is required.
    if (!justScan && !checkStore()) return;
    const { DEPOTINF } = VekApi.getLoginUser();
    let department_user_id = isStoreUser() ? text(DEPOTINF, 'department_user_id') : text(chosenStore, 'depot_user_id');
    // Users of head office belong to no store, and the manual can be opened without one.
    const depot_id = storeId();
    // The store's other number is looked up only if a store is known but its number isn't.
    if (!department_user_id && depot_id) {
      const store = await covered(Brel.getDepotInfo(depot_id));
      // The lookup takes time. If it failed, or the user has left this page meanwhile, no manual
      // opens. A scan from the home tab skips the second condition, as this page needn't be in
      // front then.
      if (!store || !(justScan || (await isInFront()))) return;
      department_user_id = text(store, 'department_user_id');
    }
    const params = { ...sku, depot_id, department_user_id, justScan };
    if (sku.style_id)
      VekApiUI.openWindow('base', 'styleDetailWin', { title: '商品详情', content: 'html/style/style', ...params });
  },

  onStyleFrameShow: () => VekApiUI.focusInput(searchBox()),

  onUserlog() {
    // Store and filter belong to the previous user. Resetting hasRefreshed keeps the next refresh
    // from complaining about the missing store.
    [chosenStore, goodsFilter, hasRefreshed] = [{}, {}, false];
    showStoreName('');
    page.refresh();
  },
});
