/*
 * Lists the goods that match a style colour, under a head that can switch to another one. The
 * first load, a switch and a scanned code all go through `doSearch`, which starts a new list.
 * `matches` holds the latest list, from which `enlarge` takes its pictures.
 */
import { $, definePage, doPhotoBrowser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, money, text } from 'kit';
import { openDetail } from '../../../shared/goodsRow';
import { productHead, type ProductHead } from '../../../shared/productHead';
import { addToBill } from '../../../shared/toBill';
import { scanCode, takeSearchText } from '../../../shared/searchBox';

let head: ProductHead;
let matches: List<ServerRecord>;

/** All that goes well with a style colour. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    head = productHead(text(device.page.params, 'stycolver_id'), {
      hasDescription: true,
      started: () => $('.foot-bar').removeClass('dn'),
      switched: () => page.doSearch(''),
    });
    // Doesn't wait for the head's goods, as the id is all that the list needs.
    page.doSearch('');
  },

  doSearch(key?: string) {
    // Fixed once per list, so later pages keep the colour and text of the first.
    const query = { stycolver_id: head.id(), param: takeSearchText(key) };
    matches = list({
      service: 'com.kelo.app.service_style.QueryStycolverAllotPageService',
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize }) => ({ ...query, pageindex, pagesize }),
      fields: (goods) => ({ price: money(text(goods, 'stycolver_jprice')) }),
    });
  },

  scan: (): void => scanCode(page.getScanner),
  getScanner: (code: string): void => page.doSearch(code),

  enlarge(tapped: ServerRecord) {
    const all = matches.records();
    const images = all.map((goods) => VekApi.getImage(text(goods, 'stycolver_img')));
    // Found by identity, so `tapped` must be the list's own record.
    doPhotoBrowser({ images, activeIndex: all.indexOf(tapped), showList: false, tapClose: false });
  },

  openMatch: openDetail,
  addToBill: () => addToBill(head.current()),
});
