// The lists of members who are to be looked after for a task. They have a search, sort heads and a side filter.
import { $, definePage, Lang, type ServerRecord, VekApiUI } from 'core';
import { sortBar } from 'kit';
import { queryOfPage } from '../_scope';
import { type Asked, chooseFilter, showTaskMembers, type TaskMembers } from './_memberList';
import search from './_search.html';

$(document.body).prepend(search);

/** If days are chosen in the side filter, they count instead of the opener's. */
export function careQuery({ filter }: Asked): ServerRecord {
  const query = queryOfPage();
  const { wh_beg, wh_end } = filter;
  return { ...query, wh_beg_date: wh_beg || query.wh_beg_date, wh_end_date: wh_end || query.wh_end_date, ...filter };
}

export function showFiltered(given: Omit<TaskMembers, 'pageSize' | 'choosesOn'>): void {
  sortBar({ heads: { 最近消费: '1', [`可用${Lang.get('JI_FEN')}`]: '2', 累计消费: '3' } });
  showTaskMembers({ pageSize: 50, choosesOn: true, ...given });
}

export const filters = definePage({
  toChooseFilter(): unknown {
    const depot_filters = { depot_ids: queryOfPage().depot_ids };
    VekApiUI._d_depot_filter = depot_filters;
    const show_care = String(device.page.params.query_type) === '2' ? '1' : '';
    return chooseFilter('html/main/index_vip_filter', { depot_filters, show_care });
  },
});
