import { $, definePage, isStoreUser, onLoginListener, recordOf, VekApi, VekApiUI } from 'core';
import { type List, text } from 'kit';
import { communityQuery, communityService, everybody, mine } from '../shared/show';
import { photoShowFeed } from './_feed';

/** The filter for the stores whose posts are shown. */
const filter = { ...everybody };

let shows: List<any>;

/** Tells the server who asks: a store's staff also see posts that are meant for their store alone. */
const asker = () => (isStoreUser() ? { isBoss: 0, depot_id: VekApi.getLoginUser().DEPARTID } : { isBoss: 1 });

/** The photo shows of all colleagues, with a filter by store. */
export const community = definePage({
  showCommunity() {
    VekApiUI.initLayout();
    onLoginListener();
    shows = photoShowFeed({
      isGoods: false,
      service: communityService,
      tabs: { 最新: 0, 官方: 1, 我的: mine },
      query: (asked) => ({ ...communityQuery(asked, filter), ...(asked.tab !== mine && asker()) }),
    });
    const { window, frame } = device.page;
    VekApiUI.addEventCallback('doDepotSelected', (answer) => community.narrow(answer), window, frame);
  },

  onUserlog: () => shows.reload(),

  openFilter() {
    VekApiUI.openWindow('base', 'depot_selected', {
      title: '筛选',
      content: 'html/UI/depot_selected',
      showAll: '1',
      footer_file: 'html/templates/ui_depot_selected_footer',
    });
  },

  /** Shows the posts of the stores that were chosen in the filter, beginning with the newest. */
  narrow(answer: unknown) {
    const { cityCodeArray = [], depotIdArray = [], filter_type = 2, ...chosen } = recordOf(recordOf(answer)?.depotObj) ?? {};
    Object.assign(filter, { cityCodeArray, depotIdArray, filter_type, checkName: text(chosen, 'checkName') });
    const isNarrowed = Boolean(filter.checkName || filter.cityCodeArray.length || filter.depotIdArray.length);
    $('[tap="openFilter"]').toggleClass('active', isNarrowed);
    const first = $('.vektab').first();
    if (first.hasClass('active')) shows.reload();
    else first.trigger('click');
  },
});
