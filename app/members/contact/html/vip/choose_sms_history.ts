/*
 * Shows the clerk's contacts as a paged list that can be narrowed by type, search text and dates.
 */
import { $, definePage, type ServerRecord, toVipDetail, VekApi, VekApiUI } from 'core';
import { draw, list, request, rowsOf, shortTime, text } from 'kit';
import { codes, service } from '../../_contacts';

const { DEPARTID: depot_id, USERID: clerk_id } = VekApi.getLoginUser();

/** What the clerk has done for members. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    // The chips must be in place before the list is made, so that its first query already carries
    // the chosen type.
    await page.drawTypes();
    list({
      service: `${service}.QueryClerkMaintainRecordListService`,
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, search, tab, dates }) => ({
        clerk_id,
        depot_id,
        query_type: tab,
        search_query: search,
        beg_date: dates.start,
        end_date: dates.end,
        pageindex,
        pagesize,
      }),
      fields: (record) => ({ wh_time: shortTime(text(record, 'wh_time')) }),
    });
  },

  async drawTypes() {
    const everything = { type: '', type_discribe: '全部' };
    // The first chip is drawn at once. The others join it in the same line, so that everything below stays where it is.
    draw('.types', 'type', everything);
    const result = await request(`${service}.QueryClerkMaintainRecordFilterService`, { clerk_id, depot_id });
    if (!result.success) void VekApiUI.showToast(result.msg || '获取数据失败');
    const types = [everything, ...rowsOf(result)];
    // If 全部 was made active while the request ran, it stays chosen. Otherwise the page's type
    // decides, so phone looks for '3'. When no chip has that code, the first one, 全部, is taken.
    const wanted = $('.types .active').length ? '' : String(codes[device.page.params.type]);
    const chosen = types.find((type) => text(type, 'type') === wanted) ?? types[0];
    // Chips are compared as objects, not by code, so exactly one becomes active even if a code
    // came twice.
    draw('.types', 'type', types, (type) => ({ state: type === chosen ? 'active' : '' }));
  },

  openMember: (record: ServerRecord) => toVipDetail(null, text(record, 'vip_id'), undefined, text(record, 'vip_mobile')),
});
