import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { type List, list, number, onPull, request, rowsOf, text } from 'kit';
import { clearSearch, searchInCapitals } from '../../../shared/search';
import { openArticle } from '../../_opening';
import type { Place } from '../../_places';
import { level, reader, storeId } from '../../_reader';
import { articleFields } from '../../_row';
import { askSections } from '../../_sections';
import { drawTabs, whenKnown } from '../../_tabs';

const { tab_type = '' } = device.page.params;
let articles: List<ServerRecord> | undefined;

/** The articles of a section type, with a tab for each section and what is unread in it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void whenKnown('.list', () => askSections(tab_type), page.drawList, '暂无栏目数据');
  },

  drawList(sections: Place[]) {
    drawTabs(sections, { onChoice: clearSearch });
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

  refresh() {
    clearSearch();
    articles?.reload();
  },

  doSearch: searchInCapitals(() => articles?.reload()),

  async getUnReadCount() {
    const { success, msg, data } = await request('keloBrelService.service.fashion.QueryPropertyFieldUnreadNumService', {
      depot_id: storeId,
      isBoss: level,
      property_field: /^[1-6]$/.test(String(tab_type)) ? tab_type : '1',
    });
    if (!success) return void (msg && VekApiUI.showToast(msg));
    for (const row of rowsOf(data))
      $('.vektab')
        .filter((_, tab) => tab.getAttribute('val') === text(row, 'property_field'))
        .children('.tab-num')
        .text(number(row, 'unreadnum') || '');
  },

  onNewClick: (article: ServerRecord) => openArticle(article, { params: { rightBtnIcon: '' } }),

  onKeyBackCall: () => VekApiUI.sendEvent('onRefreshWumUnReadCount'),
});
