/*
 * Shows a style's pictures, facts and description and, unless just the manual is wanted, a store's
 * stock and sales. `ready` starts the description at once but waits for the style, since drawing
 * needs it. Then the figures load, and the SKU's pop-up opens by itself if both colour and size
 * were given. `style` and `storeCode` are shared by the methods.
 */
import { $, Brel, createRows, definePage, doPhotoBrowser, loadImageUrl, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { covered, draw, failureBlock, money, recordOf, request, rowsOf, startCarousel, text } from 'kit';
import { showDescription } from '../../../shared/description';
import { awaitFigures, offerRetry, salesFields, showFigures, stockFields } from '../../_figures';
import { basics, facts, making } from '../../_properties';

const { params } = device.page;
const { style_id = '', depot_id = '', color_id = '', size_id = '' } = params;
/** Whether only the manual is shown, without a store's figures. The home tab's menu opens it like that. */
const justScan = params.justScan === true;

/**
 * Unset until `loadStyle` has its first answer, so nothing may read it before.
 */
let style: ServerRecord;
let storeCode = text(params, 'department_user_id');

/**
 * The list may come as one text with commas or as rows with an `image`. Blank and repeated paths
 * are dropped: 'a.jpg,,a.jpg,b.jpg' gives a.jpg and b.jpg.
 */
function pictures(): string[] {
  const listed = Vek.getVal(style, 'imgList', '1');
  const paths = typeof listed === 'string' ? listed.split(',') : rowsOf(listed).map((one) => text(one, 'image'));
  return [...new Set(paths.filter(Boolean))];
}

/** This edition's product manual, which replaces the product detail. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    void page.loadDescription();
    if (!(await page.loadStyle())) return device.windows.close();
    page.showStyle();
    if (justScan) return;
    $('.stock, .sales, .by-sku').removeClass('dn');
    void page.loadFigures();
    if (color_id && size_id) await page.showBySku();
  },

  /** Loads the style. False when the user gives up after a failure. */
  async loadStyle(): Promise<boolean> {
    const { USERID: user_id, DEPARTID } = VekApi.getLoginUser();
    const query = { style_id, user_id, depot_ids: depot_id || DEPARTID };
    const { success, data } = await covered(request('MiraBrelService.clothing.QueryClothingDetailService', query));
    // A failed request and an answer without a record both become an empty record, which the test
    // of `style_id` then catches.
    style = (success && recordOf(data)) || {};
    if (text(style, 'style_id')) return true;
    const tryAgain = await VekApiUI.confirmPop({ msg: '获取商品信息失败，是否重试?', sureText: '重试', cancelText: '返回' });
    // Calls itself for each retry, until a style comes or the user declines.
    return Boolean(tryAgain) && page.loadStyle();
  },

  showStyle() {
    // Comes before the groups are measured below, as hidden elements have no height.
    $('.body').removeClass('dn');
    const slides = createRows(
      VekApiUI.getTemplateByID('picture'),
      pictures().map((image) => ({ image })),
    );
    startCarousel('.pictures', slides);
    loadImageUrl('.pictures');
    const price = text(style, 'style_jprice');
    draw('.info', 'info', style, () => ({ price: price && money(price) }));
    draw('.groups', 'group', [
      { title: '基本信息', facts: facts(basics, style) },
      { title: '面料与工艺', facts: facts(making, style) },
    ]);
    // Hides the button of a group whose facts all fit. `scrollHeight` is the height of the whole
    // content, `clientHeight` that of the visible part, and one pixel is allowed for rounding: 300
    // against 299 hides the button, 302 against 299 keeps it.
    for (const group of $('.group'))
      $(group)
        .parent()
        .next()
        .toggleClass('dn', group.scrollHeight <= group.clientHeight + 1);
  },

  toggleGroup(_group: unknown, button: HTMLElement) {
    const group = $(button).prev().children().toggleClass('folded');
    $(button).text(group.hasClass('folded') ? '展开全部' : '收起');
  },

  enlarge(_picture: unknown, slide: HTMLElement) {
    const images = pictures().map((path) => VekApi.getImage(path));
    // The slides were made from `pictures()` as well, so a slide's place is also that of its
    // image.
    doPhotoBrowser({ images, activeIndex: $(slide).index(), showList: false, tapClose: false, showShare: false });
  },

  async loadFigures() {
    awaitFigures();
    offerRetry();
    const query = { department_id: depot_id, style_id };
    const [stock, sales] = await Promise.all([Brel.style.getStock(query), Brel.style.getSales(query)]);
    showFigures(stockFields, stock);
    showFigures(salesFields, sales);
    // The figures that did come are shown all the same. A retry loads both again.
    if (!stock || !sales) offerRetry(page.loadFigures);
  },

  async loadDescription() {
    const place = $('.manual-text').empty();
    const result = await request('MiraBrelService.clothing.QueryClothingSummaryService', { style_id });
    const description = text(recordOf(result.data), 'data_content');
    if (result.success) showDescription(place, description, 'entities');
    else failureBlock('load-more', result, page.loadDescription).appendTo(place);
    // After a failure the section stays visible, because it holds the retry.
    $('.summary').toggleClass('dn', result.success && !description);
  },

  /** The platform knows a store by its code. Only the goods tab hands the code over, otherwise it is looked up. */
  async showBySku() {
    if (!storeCode) {
      const store = await covered(Brel.getDepotInfo(depot_id || VekApi.getLoginUser().DEPARTID));
      if (!store) return;
      // Kept for later taps, which then skip the lookup.
      storeCode = text(store, 'department_user_id');
    }
    Brel.style.showPopInfos({ style, style_id, color_id, size_id, department_user_id: storeCode, depot_id });
  },
});
