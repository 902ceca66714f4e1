/*
 * Lists the articles of one section or one group and lets tabs narrow the other of the two. The
 * tabs' places are asked for first, and drawList then makes the tabs before the list, whose query
 * needs the chosen one.
 */
import { Brel, definePage, type ServerRecord, VekApiUI } from 'core';
import { covered, type List, list, onPull, text } from 'kit';
import { clearSearch, refreshAll, searchInCapitals } from '../../../shared/search';
import { openArticle } from '../../../shared/opening';
import { askPlaces, type Place } from '../../_places';
import { reader } from '../../_reader';
import { articleFields } from '../../_row';
import { drawTabs, whenKnown } from '../../_tabs';

const { section_id, group_id } = device.page.params;
const all = '-2';
let articles: List<ServerRecord> | undefined;

/** The articles of a section, with a tab for each group. If the page was opened for a group, it has a tab for each section. */
export const page = definePage({
  firstTabs: [{ id: all, name: '全部' }] as Place[],

  ready() {
    VekApiUI.initLayout();
    void whenKnown('.list', () => askPlaces(section_id ? 'fashion_group' : 'fashion_type'), page.drawList);
  },

  drawList(places: Place[]) {
    drawTabs([...page.firstTabs, ...places], { onChoice: clearSearch });
    articles = list({
      service: 'com.kelo.app.brelservice.fashion.VQQueryFashionService',
      row: 'article',
      pageSize: 15,
      // Opened for section 6011 without a chosen group, this asks for type 6011 and group -2.
      // Opened for group 6132 with the tab 6031, it asks for type 6031 and group 6132.
      query: ({ page: pageindex, size: pagesize, search: querySearch, tab }) => ({
        pageindex,
        pagesize,
        ...reader,
        querySearch,
        type_id: section_id || tab || all,
        group_id: section_id ? tab || all : group_id,
      }),
      fields: articleFields,
    });
    onPull(page.refresh);
    VekApiUI.addEventCallback('onRefreshMainArticlesList', page.refresh);
  },

  refresh: () => refreshAll(articles),

  doSearch: searchInCapitals(() => articles?.reload()),

  onNewClick: (article: ServerRecord) =>
    openArticle(article, {
      // A link is noted as read here, before it opens. Only a successful log changes the row,
      // which is updated in place without loading the list again.
      async beforeLink() {
        const noted = await covered(Brel.common.addLog({ ref_id: text(article, 'newId'), log_type: '0', type: '2' }));
        if (noted?.success) articles?.update(article, { READSTATE: '1', READSTATEDESCRIBE: '已读' });
      },
    }),

  onKeyBackCall: () => VekApiUI.sendEvent('onRefreshWumUnReadCount'),
});
