/*
 * Lists goods page by page and keeps a set of chosen ones, which goes to the posting page together
 * with the brand groups in a single event. Sorting, pulling, searching, scanning and the filter
 * panel all lead to `doSearch`, which copies the filters into `asked` and then loads the list.
 * Taps in the panel change only `kind` and `brands`, so the goods on show stay as they are until
 * then. `chosen` is kept apart from the list, so goods picked under one filter stay picked under
 * the next.
 */
import { $, definePage, onVekOpClick, openScanner, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, list, type List, money, onPull, request, sortBar, text } from 'kit';
import { goodsFields, onAreaStock, togglePanel } from '../../../../goods/shared/goodsRow';
import { takeSearchText } from '../../../../goods/shared/searchBox';
import { askBrandGroups } from '../../_brandGroups';

const { brand_group = '', selects, key, filter_condition } = device.page.params;
/**
 * Unlike `brands`, this never changes, so chips that are drawn late still get the ticks the opener
 * asked for: 'M,W' ticks M and W.
 */
const given = String(brand_group).split(',');

const kinds: [code: number, name: string][] = [
  [0, '全部'],
  [2, '有库存的商品'],
  [3, '我关注的商品'],
  [4, '当年'],
  [5, '去年'],
];

let goods: List<ServerRecord> | undefined;
let kind = Number(filter_condition) || 0;
/** The codes of the chosen brand groups, joined by commas. */
let brands = String(brand_group);
/** The filters of the listed goods. A choice in the filter panel takes effect with the next search. */
let asked = {};
/** The chosen goods, by the ids of their style colours. */
const chosen: Record<string, ServerRecord> = { ...selects };

const isChosen = (style: ServerRecord) => text(style, 'STYCOLVER_ID') in chosen;
const checked = (isIt: boolean) => ({ state: isIt ? 'checked' : '' });

/** Lets the user choose the goods that a post's photos show. The posting page gets the choice when the user leaves. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onPull(() => page.doSearch());
    sortBar({
      heads: { 默认: '', 价格: '2', 库存: '3' },
      keptAs: 'index_style_order',
      changed: () => page.doSearch(),
    });
    if (brands) void page.loadBrands();
    page.doSearch(key);
  },

  doSearch(words?: string) {
    takeSearchText(words, { inCapitals: true });
    $('.input-con .slide-ico.dw').trigger('click');
    // The query reads `asked` again for later pages. Because it is a copy, pages that load on
    // scrolling keep the filters of the first page, even if chips were tapped in between.
    asked = { query_type: kind, brand_id: brands };
    if (goods) return goods.reload();
    const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    goods = list({
      service: 'keloBrelService.service.clothing.ClothingDecaliListQueryService',
      pageSize: 10,
      // Without a sort key, `order_by` is 4 and `order_type` 1. With one, `order_type` is
      // `sort.raise`, or 1 if that is empty.
      query: ({ page: pageindex, size: pagesize, search: styname, sort }) => ({
        pageindex,
        pagesize,
        user_id,
        depot_id,
        styname,
        order_by: sort.by || 4,
        order_type: (sort.by && sort.raise) || 1,
        ...asked,
      }),
      fields: (style) => ({
        ...goodsFields(style),
        ...checked(isChosen(style)),
        price: money(text(style, 'STYCOLVER_JPRICE')),
      }),
    });
  },

  onLoadStyleQueryFilterList(isOpen: string) {
    if (isOpen !== '1') return;
    const options = kinds.map(([code, name]) => ({ code, name, ...checked(code === kind) }));
    draw('.kinds', 'kind', options);
    // Chips that are already drawn hold the user's ticks, so they aren't loaded again. After a
    // failure there are none, and opening the panel asks anew.
    if (!$('.brands .vek-op').length) void page.loadBrands();
  },

  onTypeOpClick(option: ServerRecord, chip: HTMLElement) {
    onVekOpClick(chip);
    kind = option.code;
  },

  async loadBrands() {
    const filters = { company_id: '-1', group_type: '0', state: '1', pageIndex: 1, pageSize: 100 };
    const service = 'miraBillsArchivesService.archives.BrandGroupQuery';
    const found = await askBrandGroups(() => request((params) => VekApi.invokeV3JavaPage(service, params), filters));
    // `ready` and the panel can both have started a load. The later answer is dropped, or it would
    // draw over ticks made since the first.
    if ($('.brands .vek-op').length) return;
    if (typeof found === 'string') {
      return void $('.brands')
        .empty()
        .append(failureBlock('load-more', { msg: found }, page.loadBrands));
    }
    draw('.brands', 'brand', found, ({ code, isChosen: isPreset }) => checked(isPreset || given.includes(code)));
    // If none of the given brand groups is on offer here, the given ones stay chosen.
    if ($('.brands .checked').length) page.readBrands();
  },

  readBrands() {
    brands = Array.from($('.brands .checked'), (chip) => chip.getAttribute('val')).join();
  },

  onBrandOpClick(_: unknown, chip: HTMLElement) {
    onVekOpClick(chip);
    page.readBrands();
  },

  doStyleFilter: () => page.doSearch(),

  scan: () => void openScanner(page.getScanner),

  async getScanner(code: string) {
    // A scan looks among all kinds of goods, so that a kind chosen earlier can't hide the scanned
    // one. The brand groups still apply.
    kind = 0;
    page.doSearch(await VekApi.style.getInfoByClothingID(code));
  },

  selectStyle(style: ServerRecord, row: HTMLElement) {
    const id = text(style, 'STYCOLVER_ID');
    const isNew = !isChosen(style);
    // The copy records the brand groups as they are at this moment; later changes in the panel
    // don't reach it.
    if (isNew) chosen[id] = { ...style, brand_group: brands };
    else delete chosen[id];
    $(row).toggleClass('checked', isNew);
    void VekApiUI.showToast(isNew ? '选择成功！' : '取消选择成功！', 500);
  },

  stockSlideCall: (style: ServerRecord, icon: HTMLElement) => togglePanel(style, icon),
  onAreaStock,

  /** The header calls this before it closes the window. */
  onKeyBackCall: (): void => VekApiUI.sendEvent('onChoosePhotoshowStyle', { brand_group: brands, styles: chosen }),
});
