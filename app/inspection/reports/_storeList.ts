// The stores behind a figure of the reports. The page holds `<div class="list cards loading"></div>`, and its
// style sheet imports `_storeList.css`.
import { $, definePage, html, type Markup, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, rowsOf, text } from 'kit';
import { createCityChooser } from '../../pickers/shared/cityChooser';
import { storeLine, strong } from './_common';
import markup from './_storeList.html';

$(document.body).prepend(markup);

interface StoreListOptions {
  service: string;
  /** The parameters besides the paging, the city and the search. */
  query: ServerRecord;
  /** The name of the parameter for the search text. */
  search?: string;
  counts?: (store: ServerRecord) => Markup;
  /** What each of the store's inspectors did there. Without this function the inspectors aren't shown. */
  did?: (inspector: ServerRecord) => Markup;
  /** Opens what one of these inspectors did. */
  open?: (inspector: ServerRecord) => unknown;
}

const visitors = (store: ServerRecord): Markup =>
  html`当月巡店${strong(text(store, 'check_user_nums'))}人，共巡店${strong(text(store, 'checkdepot_total_nums'))}次`;

const inspectorsOf = (store: ServerRecord) => rowsOf(Vek.getVal(store, 'subList', '1'));

function rowOf(inspector: ServerRecord, at: number, did: Markup): Markup {
  return html`<div class="row inspector" tap="toUserItemClick" at="${at}">
    <div class="row-pic person"><img isload="0" loadsrc="${text(inspector, 'user_img')}" img_type="user" type="0" alt=""></div>
    <div class="row-main"><div class="row-title">${text(inspector, 'user_name')}</div><div class="row-line wrap">${did}</div></div>
    <i class="row-go"></i>
  </div>`;
}

export function listStores({ service, query, search = 'department_name', counts = visitors, did, open }: StoreListOptions): void {
  VekApiUI.initLayout({ bindInputSlide: false });
  const city = createCityChooser(() => stores.reload());
  const stores = list({
    service,
    pageSize: 10,
    query: ({ page: pageindex, size: pagesize, search: wanted }) => ({
      pageindex,
      pagesize,
      ...query,
      department_town: city.code(),
      [search]: wanted.trim(),
    }),
    fields(store) {
      const inspectors = did ? inspectorsOf(store) : [];
      return {
        store: storeLine(store),
        counts: counts(store),
        inspectors: html`${inspectors.map((one, at) => rowOf(one, at, did!(one)))}`,
        hasMore: inspectors.length > 3,
      };
    },
  });

  definePage({
    toUserItemClick: (store: ServerRecord, row: HTMLElement) => open?.(inspectorsOf(store)[Number($(row).attr('at'))]!),
    toggleInspectors: (_: unknown, button: HTMLElement) => void $(button).prev().toggleClass('all'),
  });
}
