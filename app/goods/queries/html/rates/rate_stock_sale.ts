/*
 * Shows the sell-through of one brand in the user's own store, as a summary and as a list of
 * sub-categories. The first refresh has to find a brand before anything else can be asked; later
 * ones go straight to the two requests. Brand, filter and period are shared state that `keys`
 * gathers for both of them. A tap on a sub-category hands the same state on to its page. An
 * edition can add keys to the summary's request by changing `summaryKeys`.
 */
import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, failureBlock, list, type List, request, rowsOf, text } from 'kit';
import { ownStore, type Params } from '../../_asking';
import { choosePeriod, periodKeys, periodParams, startPeriod } from './_period';
import { askGoodsFilter, filterFields, filterKeys, markFilter, type Scope, scopeKeys } from './_scope';
import { compact, drawSortBar, plain, prompting, retryOnTap } from './_showing';

const services = 'com.kelo.service.digest';
const failed = '获取数据失败，点击重试';

let brands: ServerRecord[] = [];
/**
 * Unset until the brands have loaded, which is how `refresh` knows that it must load them first.
 */
let brand: ServerRecord | undefined;
let filter: ServerRecord | undefined;
let summary: List<ServerRecord> | undefined;
let classes: List<ServerRecord> | undefined;

/**
 * The ids are arrays here. `scopeKeys` turns them into JSON for a request, so a store "12" is sent
 * as ["12"] and the empty cities as [], while the next page gets the arrays themselves.
 */
const scope = (): Scope => ({ checkName: '', cityCodeArray: [], depotIdArray: [ownStore()], filter_type: 4, depot_state: '0' });
/**
 * Used both for the requests and for marking the button, so the mark also shows when only
 * sub-categories are filtered.
 */
const goodsKeys = () => filterKeys(filter, [...filterFields, 'styleClassSubList']);
const keys = () => ({ ...scopeKeys(scope()), ...periodKeys('date_type'), brand_id: text(brand, 'brand_id'), ...goodsKeys() });

/**
 * A logo passed in wins over the brand's own `val_img`, which is used when the argument is empty.
 */
const showBrand = (logo = '') => draw('.brand', 'brand', brand, () => ({ logo: logo || text(brand, 'val_img') }));

/**
 * Both blocks have the same fields and differ only in the writer: 12345 is shortened to 万 by
 * `compact` in the summary, but stays a full number by `plain` in the rows.
 */
const figuresBy = (write: typeof plain | typeof compact) => (sales: ServerRecord) => ({
  rate: write(sales, 'digestibility'),
  amount: write(sales, 'billsub_ssum'),
  sold: write(sales, 'billsub_nums'),
  held: write(sales, 'stock_num'),
});

/** How much of a brand's goods the store has sold, in all and by sub-category. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    startPeriod();
    drawSortBar();
    // Without a summary list the prompt in this block comes from loading the brands, so the retry
    // must go through `refresh`, which loads them again.
    retryOnTap('.summary', () => (summary ? summary.reload() : page.refresh()));
    retryOnTap('.list', () => classes?.reload());
    void page.refresh();
  },

  async refresh() {
    // The brand is checked again after loading, because a failed load leaves it unset. The
    // requests are then skipped and the failure stays in the summary's place.
    if (!brand) await page.getDepotBrannds();
    if (!brand) return;
    $('.subject, .sort-bar').removeClass('dn');
    showBrand();
    markFilter(goodsKeys());
    page.getSummaryInfo();
    page.getDatas();
  },

  /** Loads the store's brands. The page begins with the first. */
  async getDepotBrannds() {
    $('.summary').html('<div class="load-more loading">正在加载</div>');
    const { success, msg, data } = await request('com.kelo.app.service.stock.QueryDepotBrandService', { depot_id: ownStore() });
    // The brands may come under `brandList` or as the data itself.
    brands = rowsOf(Vek.getVal(data, 'brandList') || data);
    // `??=` keeps a brand that was set while this request was running.
    if (success && text(brands[0], 'brand_id')) return void (brand ??= brands[0]);
    // The server's message is used only if the request failed. A successful reply whose first
    // entry has no `brand_id` gets the general text.
    const failure = failureBlock('nodata failed', { msg: (!success && msg) || '获取品牌数据失败' }, page.refresh);
    $('.summary').empty().append(failure);
  },

  /** What an edition sends besides for the summary. */
  summaryKeys: (): Params => ({}),

  getSummaryInfo() {
    // The query is an object built at this call, so a new choice reaches it only through another
    // call. `summaryKeys` is spread last and wins over an equal key.
    summary = list({
      service: prompting(`${services}.QueryStockService`, failed),
      query: { ...keys(), ...page.summaryKeys() },
      at: '.summary',
      row: 'summary',
      rows: ({ data }) => Vek.getVal(data, 'stockList', '1'),
      fields: figuresBy(compact),
      // The header was already drawn with the brand's own picture. This draws it again with the
      // picture from the summary, if the first row has one.
      loaded: ({ rows: [first] }) => showBrand(text(first, 'brand_img')),
    });
  },

  getDatas() {
    classes = list({
      service: prompting(`${services}.QueryStockDigestService`, failed),
      query: ({ sort }) => ({ ...keys(), order_by: sort.by, order_type: sort.raise }),
      row: 'row',
      rows: ({ data }) => Vek.getVal(data, 'detailsList', '1'),
      fields: figuresBy(plain),
      empty: '暂无数据，点击重试',
    });
  },

  async slectBrand() {
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '请选择品牌',
      modalOpacity: '0.5',
      textData: brands,
      valueName: 'brand_id',
      valueTextName: 'brand_name',
      textDefault: text(brand, 'brand_id'),
    });
    if (!text(choice?.value, 'brand_id')) return;
    // The brand is set before `refresh`, which therefore doesn't load the brands again. The filter
    // stays in force for the new brand.
    brand = choice!.value;
    await page.refresh();
  },

  async onChoosStyleYearMonth() {
    const chosen = await askGoodsFilter(text(brand, 'brand_id'), filter);
    if (!chosen) return;
    filter = chosen;
    await page.refresh();
  },

  async onRightBtnClick() {
    if (await choosePeriod()) await page.refresh();
  },

  // The next page uses the code and name as its first sub-category, the list's records as its menu
  // and `clothing_filter` as its starting filter.
  onRateItem(row: ServerRecord) {
    VekApiUI.openWindow('base', 'rate_class_sale', {
      title: '品类（小类）消化率',
      content: 'html/rates/rate_class_sale',
      brand_id: text(brand, 'brand_id'),
      style_subclass_code: text(row, 'style_subclass_code'),
      style_subclass: text(row, 'style_subclass'),
      ...periodParams(),
      ...scope(),
      subclass: classes?.records(),
      clothing_filter: filter,
    });
  },
});
