/*
 * Waits for the sections of `tab_type`, draws them as tabs, and then creates the article list that
 * the chosen tab and the search text filter. The list's `loaded` hook is `getUnReadCount`, which
 * fills the counters in the tabs. Pulling and the event `onRefreshMainArticlesList` both go
 * through `refresh`.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { type List, list, onPull, text } from 'kit';
import { clearSearch, refreshAll, searchInCapitals } from '../../../shared/search';
import type { Place } from '../../_places';
import { level, reader, storeId } from '../../_reader';
import { articleFields, openUnshared } from '../../_row';
import { askSections } from '../../_sections';
import { drawTabs, whenKnown } from '../../_tabs';
import { drawUnread } from '../../_unread';

const { tab_type = '' } = device.page.params;
let articles: List<ServerRecord> | undefined;

/** The articles of a section type, with a tab for each section and its number of unread articles. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void whenKnown('.list', () => askSections(tab_type), page.drawList, '暂无栏目数据');
  },

  drawList(sections: Place[]) {
    drawTabs(sections, { onChoice: clearSearch });
    // The counters must exist before the list loads, because `getUnReadCount` looks for `.tab-num`
    // inside the tabs.
    $('.vektab').append('<i class="tab-num"></i>');
    articles = list({
      service: 'com.kelo.app.brelservice.fashion.VQQueryFashionService',
      row: 'article',
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize, search: querySearch, tab: type_id }) => ({
        pageindex,
        pagesize,
        ...reader,
        querySearch,
        type_id,
      }),
      fields: articleFields,
      loaded: page.getUnReadCount,
    });
    onPull(page.refresh);
    VekApiUI.addEventCallback('onRefreshMainArticlesList', page.refresh);
  },

  // Until the sections are drawn `articles` is undefined; a call then only clears the search.
  refresh: () => refreshAll(articles),

  doSearch: searchInCapitals(() => articles?.reload()),

  async getUnReadCount() {
    // Only a single digit from 1 to 6 is passed on: 6 stays 6, while 7, 12 or a missing type
    // becomes '1'.
    const property_field = /^[1-6]$/.test(String(tab_type)) ? tab_type : '1';
    const counted = await drawUnread(
      'keloBrelService.service.fashion.QueryPropertyFieldUnreadNumService',
      { depot_id: storeId, isBoss: level, property_field },
      (count) =>
        $('.vektab')
          .filter((_, tab) => tab.getAttribute('val') === text(count, 'property_field'))
          .children('.tab-num'),
    );
    if (counted && !counted.success && counted.msg) void VekApiUI.showToast(counted.msg);
  },

  onNewClick: openUnshared,

  onKeyBackCall: () => VekApiUI.sendEvent('onRefreshWumUnReadCount'),
});
