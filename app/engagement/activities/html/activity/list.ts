/*
 * Lists activities in pages of 15 under three tabs, and opens the details of the one that is
 * tapped. The list helper hands the chosen tab, page, size and dates to `query`, which turns them
 * into the server's parameters.
 */
import { Brel, definePage, isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, text } from 'kit';
import { timeOf } from '../../_times';

const { DEPARTID = '' } = VekApi.getLoginUser();
const all = '3';

/** The activities that the company holds for its stores: running, ended, or all of a period. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: (query) => Brel.activity.getList(query),
      pageSize: 15,
      tabs: { 进行中: '1', 已结束: '2', 全部: all },
      // Only the tab for all sends a period, from the first second of the start day to the last
      // second of the end day. Users outside a store send an empty `depot_id`.
      query: (asked) => ({
        select_type: asked.tab,
        beg_date: asked.tab === all ? `${asked.dates.start} 00:00:00` : '',
        end_date: asked.tab === all ? `${asked.dates.end} 23:59:59` : '',
        depot_id: isStoreUser() ? DEPARTID : '',
        pageIndex: asked.page,
        pageSize: asked.size,
      }),
      fields: (activity) => ({ published: timeOf(text(activity, 'create_date')) }),
    });
  },

  toActivityDetail(activity: ServerRecord) {
    const activity_id = text(activity, 'id');
    if (activity_id)
      VekApiUI.openWindow('base', 'activityInfo', { title: '活动详情', content: 'html/activity/info', activity_id });
  },
});
