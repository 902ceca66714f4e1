/*
 * Shows the sell-through of one sub-category: a summary at the top and a paged list of style
 * colours below it. Both requests take their parameters from `keys`, which reads the current
 * sub-category, filter and period each time. The handlers therefore change that shared state first
 * and then call `refresh`, which asks for both blocks again. Tapping a style colour opens its own
 * page with the same period and stores.
 */
import { $, definePage, getParameter, html, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type List, number, record, text } from 'kit';
import { choosePeriod, periodKeys, periodParams, startPeriod } from './_period';
import { askGoodsFilter, filterFields, filterKeys, givenScope, markFilter, scopeKeys } from './_scope';
import { drawSortBar, plain, prompting, retryOnTap } from './_showing';

const { params } = device.page;
const services = 'com.kelo.service.digest';
const failed = '获取数据失败，点击重试';
const brand_id = getParameter('brand_id');

/**
 * The opener's parameters serve as the first sub-category, since they carry `style_subclass_code`
 * and `style_subclass` just as the menu's records do. A choice in the menu replaces the whole
 * record.
 */
let subclass: ServerRecord = params;
let filter: ServerRecord | undefined = params.clothing_filter;
let styleColors: List<ServerRecord>;

/**
 * A function and not a constant, so that a request made after a new choice sends the new
 * sub-category, filter and period.
 */
const keys = () => ({
  ...scopeKeys(givenScope()),
  ...periodKeys('type'),
  brand_id,
  style_subclass_code: text(subclass, 'style_subclass_code'),
  ...filterKeys(filter, filterFields),
});

/** A figure with its unit. 万 is written in small letters, like the unit. */
function withUnit(summary: ServerRecord, field: string, of: string) {
  const { value, unit } = Vek.getFormatNumber(number(summary, field));
  return html`${value}<span class="unit">${unit}${of}</span>`;
}

/** How much of a sub-category the store has sold, in all and by style colour. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    startPeriod();
    drawSortBar();
    retryOnTap('.summary', page.getSummaryInfo);
    // `styleColors` is still unset here, and `getPageDatas` replaces it at each refresh. The arrow
    // function reads it at the tap, so the latest list is the one that reloads.
    retryOnTap('.list', () => styleColors.reload());
    page.refresh();
  },

  refresh() {
    $('.class-name').text(text(subclass, 'style_subclass', 'style_subclass_code'));
    markFilter(filterKeys(filter, filterFields));
    page.getSummaryInfo();
    page.getPageDatas();
  },

  getSummaryInfo() {
    record({
      service: prompting(`${services}.QueryCategoryDigestibilityService`, failed, '获取品类消化率数据失败'),
      query: keys(),
      at: '.summary',
      row: 'summary',
      fields: (summary) => ({
        rate: plain(summary, 'DIGESTIBILITY'),
        amount: withUnit(summary, 'XSUMS', '元'),
        sold: withUnit(summary, 'ALL_SNUMS', '件'),
        held: withUnit(summary, 'STOCK_NUM', '件'),
      }),
      empty: '暂无数据',
    });
  },

  getPageDatas() {
    styleColors = list({
      service: prompting(`${services}.QueryCategoryDigestibilityBottomService`, failed, '查询数据失败'),
      pageSize: 15,
      // `keys()` is called inside the function, so it is read again whenever the list asks for its
      // query, together with that request's page and sorting.
      query: ({ page: pageIndex, size: pageSize, sort }) => ({
        pageIndex,
        pageSize,
        ...keys(),
        order_by: sort.by,
        order_type: sort.raise,
      }),
      fields: (goods) => ({
        rate: plain(goods, 'M_DIGESTIBILITY'),
        sold: plain(goods, 'ALL_SNUMS'),
        held: plain(goods, 'STOCK_NUM'),
      }),
      empty: '暂无数据，点击重试',
    });
  },

  async showClassChoosePop() {
    // The menu offers the records that the opener handed over as `subclass`; no request is made
    // for them here.
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '请选择品类',
      modalOpacity: '0.5',
      textData: params.subclass,
      valueName: 'style_subclass_code',
      valueTextName: 'style_subclass',
      textDefault: text(subclass, 'style_subclass_code'),
    });
    // A menu closed without a choice, or a choice without a code, leaves the page as it is and
    // sends nothing.
    if (!text(choice?.value, 'style_subclass_code')) return;
    subclass = choice!.value;
    page.refresh();
  },

  async onChoosStyleYearMonth() {
    // The group of sub-categories is left out, because this page is already bound to one and
    // `filterFields` doesn't send that group.
    const chosen = await askGoodsFilter(brand_id, filter, 'styleClassSubList');
    if (!chosen) return;
    filter = chosen;
    page.refresh();
  },

  async onRightBtnClick() {
    if (await choosePeriod()) page.refresh();
  },

  // The next page starts its period from its own parameters, so the current period goes along
  // under the names that `startPeriod` reads.
  onClassItem(goods: ServerRecord) {
    const stycolver_id = text(goods, 'stycolver_id');
    if (!stycolver_id) return;
    VekApiUI.openWindow('base', 'rate_style_sale', {
      title: '单款消化率',
      content: 'html/rates/rate_style_sale',
      stycolver_id,
      brand_id,
      ...periodParams(),
      ...givenScope(),
    });
  },
});
