/*
 * Shows sections or groups as tiles with their unread counts and, where hasNewest is set, a list
 * of new articles with a search box. The list is drawn at once, while the tiles wait for the
 * answer of askPlaces. Editions replace kind and hasNewest, so the methods read both from page
 * when they run. Without the list, newest stays undefined.
 */
import { $, definePage, rootUrl, type ServerRecord, VekApiUI } from 'core';
import { type List, list, onPull } from 'kit';
import { refreshAll, searchInCapitals } from '../../../shared/search';
import { openArticle } from '../../../shared/opening';
import { askPlaces, idName, type Place, type PlaceKind, showUnread } from '../../_places';
import { reader } from '../../_reader';
import { whenKnown } from '../../_tabs';

const { tab_type = '' } = device.page.params;
let newest: List<ServerRecord> | undefined;

/** The articles of a section type: its sections or groups as tiles, and the newest articles. */
export const page = definePage({
  kind: 'fashion_type' as PlaceKind,
  hasNewest: true,

  ready() {
    VekApiUI.initLayout();
    $('.input-con, .newest').toggleClass('dn', !page.hasNewest);
    if (page.hasNewest) page.drawNewest();
    // On pages with the newest articles, the list of those already shows a message when it is empty.
    void whenKnown('.places', () => askPlaces(page.kind), page.drawTiles, page.hasNewest ? undefined : '暂无数据');
  },

  drawNewest() {
    newest = list({
      service: 'com.kelo.app.brelservice.fashion.VQQueryFashionAktuellService',
      // The page number is fixed, so every request asks for the first ten.
      query: ({ search: querySearch }) => ({ pageindex: 1, pagesize: 10, ...reader, querySearch, property_field: tab_type }),
    });
    onPull(page.refresh);
    VekApiUI.addEventCallback('onRefreshMainArticlesList', page.refresh);
  },

  refresh: () => refreshAll(newest),

  doSearch: searchInCapitals(() => newest?.reload()),

  drawTiles(places: Place[]) {
    const iconImage = `${rootUrl}css/images/articles_defult.png`;
    // Each tile carries its id under the name that idName gives for the kind. openPlace reads it
    // back and passes it on under that same name, which tells articles_detail whether a section or
    // a group was chosen.
    const items = places.map(({ id, name }) => ({
      itemText: name,
      iconImage,
      attr: { name, [idName(page.kind)]: id, tap: 'openPlace' },
    }));
    $('.places')
      .toggleClass('dn', !items.length)
      .append($('<div>').createVekGride({ col: 3, items, showIconImage: true }));
    // Runs after the tiles are appended, since showUnread is given only the kind.
    const count = () => void showUnread(page.kind);
    count();
    // The user may have read some articles in another window.
    VekApiUI.onWindowShow(count);
  },

  openPlace(_: unknown, tile: HTMLElement) {
    const name = idName(page.kind);
    VekApiUI.openWindow('base', 'articles_detail', {
      title: tile.getAttribute('name'),
      content: 'html/article/articles_detail',
      [name]: tile.getAttribute(name),
      tab_type,
    });
  },

  onNewClick: (article: ServerRecord) => openArticle(article, { params: { tab_type } }),

  onKeyBackCall: () => VekApiUI.sendEvent('onRefreshWumUnReadCount'),
});
