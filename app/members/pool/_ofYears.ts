// One edition lists members by years. Its lists of the pool all ask the server in the same way, and each is narrowed by a side
// filter.
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { FilterParts, onNewDay } from 'kit';
import { askPoolOfYears, hiddenGroups } from '../shared/groups';
import { describeOfYears } from '../shared/rowOfYears';
import type { Source } from './_members';

const frame = 'vipFpSearchFilter';
let filter: Record<string, string> = {};
let changed: () => unknown;

/** Where a list gets the members that one path of the server finds for a clerk. */
export const sourceOfYears = (path: string, clerkId: string, keys?: () => ServerRecord): Source => ({
  service: (params) => askPoolOfYears(path, params),
  pageSize: 15,
  query: (pageIndex, pageSize, searchContent) => ({
    vipExtendId: clerkId,
    depotId: VekApi.getLoginUser().DEPARTID,
    orderType: '1',
    pageIndex,
    pageSize,
    searchContent,
    ...filter,
    content_type: 'application/json',
    orderBy: '0',
    ...keys?.(),
  }),
  fields: describeOfYears,
});

/** Puts the button for the side filter into the search bar. */
export function drawSideFilter(onChange: () => unknown): void {
  changed = onChange;
  onNewDay((before) => (filter = FilterParts.movedOn(filter, before)));
  $('.input-con-main').append('<button type="button" class="input-btn filter-btn" tap="toChooseFilter">筛选</button>');
}

definePage({
  async toChooseFilter() {
    const answer = await VekApiUI.ask({
      url: 'html/vip/vip_fenpei_filter',
      name: frame,
      eventName: `on${frame}Choosed`,
      params: { ...hiddenGroups(), filters: filter },
    });
    if (!VekApi.isObject(answer)) return;
    filter = answer;
    $('[tap="toChooseFilter"]').toggleClass(
      'text-accent',
      Object.entries(filter).some(([name, value]) => name !== 'isNotBuy' && value),
    );
    changed();
  },
});
