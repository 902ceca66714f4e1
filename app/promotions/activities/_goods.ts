// The goods of a promotion with a search box and sort heads, in the page's `<div class="promotion-goods"></div>`.
import { $, definePage, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, money, request, sortBar, text } from 'kit';
import { styleOperations } from '../../goods/shared/buttons';
import { goodsFields, onAreaStock, togglePanel } from '../../goods/shared/goodsRow';
import { takeSearchText } from '../../goods/shared/searchBox';
import markup from './_goods.html';

interface GoodsOptions {
  /** The code of the tab whose goods are shown; empty without tabs. */
  type?: () => string;
  /** Whether the open tab stands for all goods of the store. */
  isWholeStore?: () => boolean;
  /** The text of an empty list. */
  empty: string;
  /** The promotion's name in each row, where it isn't taken from the row's record. */
  mode_name?: string;
}

const { params } = device.page;
const nothing: RequestResult = { success: true, msg: '', data: { data: [] } };

let searchText = '';

/** The search text with which the page was opened. */
export const startText = () => text(params, 'key');

export function promotionGoods({ type = () => '', isWholeStore = () => false, empty, mode_name }: GoodsOptions) {
  $('.promotion-goods').append(markup);
  VekApiUI.bindInput('.promotion-goods .ipt');
  sortBar({ heads: { 可配库存: '1', 本店销量: '3' } });

  const show = () => {
    const isWhole = isWholeStore();
    $('.list').toggleClass('whole', isWhole);
    list({
      service: (query) =>
        isWhole
          ? Promise.resolve(nothing)
          : request('keloBrelService.salespromotionservice.QuerySalesPromotionProductsService', query),
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, sort }) => ({
        item_id: text(params, 'item_id'),
        mode_type: text(params, 'mode_type'),
        query_type: type(),
        order_col: sort.by || 1,
        order_type: sort.raise || 1,
        depot_id: VekApi.getLoginUser().DEPARTID,
        search_query: searchText,
        pageindex,
        pagesize,
      }),
      empty: isWhole ? '全场' : empty,
      fields: (one) => ({
        ...goodsFields(one),
        mode: mode_name ?? text(one, 'mode_name'),
        price: money(text(one, 'stycolver_jprice')),
        free: text(one, 'kp_stock') || '-',
        sold: text(one, 'sale_num') || '-',
      }),
    });
  };

  const { doSearch } = definePage({
    doSearch(key?: string) {
      searchText = takeSearchText(key, { inCapitals: true });
      show();
    },
    stockSlideCall: (one: ServerRecord, row: HTMLElement): Promise<void> => togglePanel(one, row),
    onStyleOpClick: styleOperations(),
    onAreaStock,
  });
  return { doSearch };
}
