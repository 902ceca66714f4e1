import { $, definePage, getStyleOrClothingByCode, Lang, type ServerRecord, VekApi, VekApiUI } from 'core';
import {
  covered,
  createFilterGroup,
  draw,
  failureBlock,
  type FilterAnswer,
  type FilterGroup,
  Header,
  latest,
  request,
  rowsOf,
  text,
} from 'kit';
import { scanCode, searchBox, takeSearchText } from '../../../shared/searchBox';
import { ownStore } from '../../_asking';
import { valuesOf } from '../../_filters';

const kind = new Map([
  ['ch_price', { button: '查价格', title: '价格搜索结果', content: 'html/style/style_search_price' }],
  ['ch_stock', { button: '查库存', title: '库存搜索结果', content: 'html/style/style_search_stock' }],
]).get(device.page.params.type);

const services = 'com.kelo.app.service.stock';

let brands: ServerRecord[] = [];
let brand_id = '';
let brandName = '';
let groups: ReturnType<typeof createFilterGroup>[] = [];
/** Rises with each request for suggestions, and when they are hidden: the answers to earlier requests are then ignored. */
let suggestionsAsked = 0;

/** Reads what the brand's goods can be searched by: criteria, colours and sizes. */
const readCriteria = latest(() =>
  Promise.all(
    ['StockCheckService', 'StockCheckColorService', 'StockCheckSizeService'].map((name) =>
      request(`${services}.${name}`, { brand_id }),
    ),
  ),
);

function showWaiting(): void {
  groups = [];
  $('.criteria').html('<div class="load-more loading">正在加载</div>');
}

const showFailure = (msg: string, retry: () => unknown) =>
  void $('.criteria')
    .empty()
    .append(failureBlock('nodata failed', { msg }, retry));

function hideSuggestions(): void {
  suggestionsAsked++;
  $('.suggestions').addClass('dn');
}

/** A suggestion in three parts, of which the middle one is what was typed. */
function around(typed: string, line: string) {
  const at = line.indexOf(typed);
  return at < 0 ? { line, before: line } : { line, before: line.slice(0, at), typed, after: line.slice(at + typed.length) };
}

/** Asks which goods' price or stock is wanted. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.foot-bar .btn').text(page.buttonText());
    // Unlike key events, "input" also comes for pasted text and input methods, and not for Enter.
    searchBox()[0].addEventListener('input', () => void page.searchKeyUp());
    void page.getBrands();
  },

  buttonText: (): string => kind?.button ?? '',
  sortTitle: (): string => '款式类别',

  async getBrands() {
    showWaiting();
    const { success, data } = await request(`${services}.QueryDepotBrandService`, { depot_id: ownStore() });
    brands = success ? rowsOf(data) : [];
    if (!brands.length) return showFailure('获取品牌信息失败', page.getBrands);
    $('.foot-bar').toggleClass('dn', !kind);
    page.takeBrand(brands[0]);
  },

  takeBrand(brand: ServerRecord) {
    brand_id = text(brand, 'brand_id');
    brandName = text(brand, 'brand_name');
    Header.showChoice(brandName);
    hideSuggestions();
    void page.getQuerys();
  },

  async onRightBtnClick() {
    if (!brands.length) return;
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '选择品牌',
      textAlign: 'left',
      textData: brands,
      valueName: 'brand_id',
      valueTextName: 'brand_name',
      textDefault: brand_id,
    });
    if (text(choice?.value, 'brand_id')) page.takeBrand(choice!.value);
  },

  async getQuerys() {
    showWaiting();
    const found = await readCriteria();
    if (!found) return;
    const [criteria, colors, sizes] = found;
    if (!criteria.success) return showFailure(criteria.msg || '获取查询条件失败', page.getQuerys);
    const group = (code: string, name: string, list: string, { data } = criteria): FilterGroup => ({
      code,
      name,
      multi: '1',
      items: valuesOf(VekApi.getVal(VekApi.getJson(data), list, '1')),
    });
    page.setQuerys([
      group('style_year', '年份', 'year_CodeList'),
      group('style_month_code', '季节', 'month_CodeList'),
      group('sex', '性别', 'sex'),
      group('category', '品类', 'category'),
      group('sort', page.sortTitle(), 'sort'),
      group('style_kind_code', '种类', 'style_kind_CodeList'),
      group('style_class_code', '大类', 'style_Class_CodeList'),
      group('style_subclass_code', '小类', 'style_Subclass_CodeList'),
      group('color_id', Lang.get('YAN_SE') ?? '颜色', 'colorList', colors),
      group('size_id', Lang.get('CHI_MA') ?? '尺码', 'sizeList', sizes),
    ]);
    if (!colors.success || !sizes.success)
      $('.criteria').append(failureBlock('load-more', { msg: '部分查询条件获取失败' }, page.getQuerys));
  },

  setQuerys(table: FilterGroup[]) {
    groups = table.map((group) => createFilterGroup(group, {}, { isOpen: false, fallsBack: true, foldsAfter: 4 }));
    $('.criteria')
      .empty()
      .append(groups.map(({ element }) => element));
  },

  async searchKeyUp() {
    const keyword = searchBox().val();
    if (!keyword) return hideSuggestions();
    const own = ++suggestionsAsked;
    const isName = /[\u4e00-\u9fa5]/.test(keyword);
    const { success, msg, data } = await request('mira-service-mobile/api/mobile/goodsearch/query', {
      brandId: brand_id || undefined,
      keyword,
      number: 100,
      type: isName ? 'name' : '',
    });
    if (own !== suggestionsAsked) return;
    if (!success) return void VekApiUI.showToast(msg || '查询数据失败');
    const lines = rowsOf(data).map((goods) => around(keyword, text(goods, isName ? 'STYLE_NAME' : 'STYCOLVER_ID')));
    draw('.suggestions', 'suggestion', lines).toggleClass('dn', !lines.length).scrollTop(0);
  },

  selectSearch: ({ line }: { line: string }) => void page.doSearch(line),

  scan: () => scanCode(page.onScanner),

  /** Searches for all colours of the scanned style, and marks the scanned one. */
  onScanner(code: string) {
    void VekApi.style.getInfoByClothingID(code, (id, goods) => page.openResults(id, text(goods, 'stycolver_id') || id));
  },

  search: () => void page.doSearch(),

  /** Searches for a code or a text. A code that the server doesn't know is searched for as it was typed. */
  async doSearch(given?: string) {
    const key = takeSearchText(given);
    hideSuggestions();
    searchBox().trigger('blur');
    if (!key) return page.openResults('');
    const meaning = await covered(getStyleOrClothingByCode(key, null, false, () => {}));
    page.openResults(meaning?.id || key);
  },

  openResults(search_key: string, stycolver_id?: string) {
    takeSearchText(search_key);
    hideSuggestions();
    if (!kind) return;
    const querys: FilterAnswer = {};
    for (const group of groups) group.write(querys);
    VekApiUI.openWindow('base', 'style_search_result', {
      title: kind.title,
      content: kind.content,
      search_type: '',
      search_key,
      querys: brand_id ? { ...querys, brand_id } : querys,
      // The code may be one of another brand. Without this hint the clerk would think that the store is out of these goods.
      empty: search_key && `${brandName}没有找到“${search_key}”，可换个品牌再查`,
      stycolver_id,
    });
  },
});
