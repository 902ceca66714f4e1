// What the two lists of new arrivals have in common.
import { $, Brel, definePage, type ServerRecord } from 'core';
import { list, money, text } from 'kit';
import { takeSearchText } from '../shared/searchBox';
import { goodsFields, togglePanel } from '../shared/goodsRow';
import markup from './_arrival.html';
import { closePanel } from './_searchBar';

export const arrivalsService = 'keloBrelService.service.clothing.NewClothingDecaliQueryService';

/** Fills the page's list. `pictureSize` is that of `loadImageUrl`. */
export function listArrivals(pictureSize: '0' | '1', options: Parameters<typeof list>[0]) {
  $(document.body).append(markup);
  const arrivals = list({
    pageSize: 10,
    fields: (goods) => ({
      ...goodsFields(goods),
      pictureSize,
      sold: text(goods, 'SALE_NUM') || '0',
      held: text(goods, 'STOCK_NUM') || '0',
      price: money(text(goods, 'STYCOLVER_JPRICE')),
    }),
    ...options,
  });
  definePage({
    openRow: (goods: ServerRecord, row: HTMLElement) => togglePanel(goods, row),

    /** Called after a login: another user may have other buttons. */
    onUserlog() {
      Brel._d_.StyleOpBtnsHtml = '';
      arrivals.reload();
    },
  });
  return arrivals;
}

/** Makes the search bar ready for a search: codes are in capitals. */
export function takeKey(key?: string): void {
  takeSearchText(key, { inCapitals: true });
  closePanel();
}
