/*
 * Lists the goods of a search with their two prices, and toggles a panel at a tapped row. What is
 * searched for comes with the page's parameters and stays the same while the page is open.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, money, number, text } from 'kit';
import { togglePanel } from '../../../shared/goodsRow';
import { ownStore } from '../../_asking';

const { search_key = '', empty, querys } = device.page.params;

/** The goods that a search has found, with their prices. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_StyleColorPrice',
      pageSize: 10,
      empty: empty || undefined,
      // The page number goes out one lower than the list counts it: page 2 as 1. The querys come
      // last, so they win over a field of the same name.
      query: ({ page: pageNumber, size, sort }) => ({
        pageindex: pageNumber - 1,
        pagesize: size,
        depot_code: ownStore(),
        filter_str: search_key,
        order_by: sort.raise === '1' ? 2 : 1,
        ...querys,
      }),
      // A price of 80 against a tag price of 100 gives 1, equal prices give 0.
      fields: (goods) => ({
        IS_DISCOUNT: Number(number(goods, 'STYLE_SPRICE') < number(goods, 'STYLE_JPRICE')),
        price: money(text(goods, 'STYLE_SPRICE')),
        tagPrice: money(text(goods, 'STYLE_JPRICE')),
      }),
      loaded: ({ total }) => $('.count').text(`共 ${total} 个结果`),
    });
  },

  openRow: (goods: ServerRecord, row: HTMLElement) => togglePanel(goods, row),
});
