import { $, definePage, type ServerRecord, toVipDetail, VekApi, VekApiUI } from 'core';
import { draw, list, request, rowsOf, text } from 'kit';
import { codes, service } from '../../_contacts';

const { DEPARTID: depot_id, USERID: clerk_id } = VekApi.getLoginUser();

/** What the clerk has done for members. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.drawTypes([]);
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
    });
    void page.loadTypes();
  },

  async loadTypes() {
    const result = await request(`${service}.QueryClerkMaintainRecordFilterService`, { clerk_id, depot_id });
    if (!result.success) void VekApiUI.showToast(result.msg || '获取数据失败');
    page.drawTypes(rowsOf(result));
  },

  drawTypes(types: ServerRecord[]) {
    const chosen = $('.types .active').attr('val') ?? String(codes[device.page.params.type] ?? '');
    // The list doesn't wait for the names of the types: the one that it is opened for has its tab from the start.
    const known = types.length || !chosen ? types : [{ type: chosen }];
    draw('.types', 'type', [{ type: '', type_discribe: '全部' }, ...known], (type) => ({
      state: text(type, 'type') === chosen ? 'active' : '',
    }));
  },

  openMember: (record: ServerRecord) => toVipDetail(null, text(record, 'vip_id'), undefined, text(record, 'vip_mobile')),
});
