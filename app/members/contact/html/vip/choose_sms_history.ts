import { $, createRows, definePage, toVipDetail, VekApi, VekApiUI, type ServerRecord } from 'core';
import { list } from 'kit';
import { read, rowsOf } from '../../../_facts';
import { codes, service } from '../../_contacts';

const { DEPARTID: depot_id, USERID: clerk_id } = VekApi.getLoginUser();
let query_type = String(codes[device.page.params.type] ?? '');
let records: ReturnType<typeof list> | undefined;

/** What the clerk has done for members. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    records = list({
      service: `${service}.QueryClerkMaintainRecordListService`,
      search: 'search_query',
      query: (_, pageindex) => ({
        clerk_id,
        depot_id,
        query_type,
        beg_date: VekApiUI._d_begdate,
        end_date: VekApiUI._d_enddate,
        pageindex,
        pagesize: 10,
      }),
    });
    void page.drawTypes();
  },

  reload: () => records?.reload(),
  openMember: (record: ServerRecord) => toVipDetail(null, read(record, 'vip_id'), undefined, read(record, 'vip_mobile')),

  async drawTypes() {
    const result = await VekApi.invoke(`${service}.QueryClerkMaintainRecordFilterService`, { clerk_id, depot_id });
    if (!result.success) void VekApiUI.showToast(result.msg || '获取数据失败');
    const types = [{ type: '', type_discribe: '全部' }, ...rowsOf(result)];
    const tabs = createRows($('#type').html(), types);
    $('.types').append(tabs);
    $(tabs[types.findIndex((one) => read(one, 'type') === query_type)]!).addClass('active');
  },

  chooseType(type: ServerRecord, tab: HTMLElement) {
    query_type = read(type, 'type');
    $(tab).addClass('active').siblings().removeClass('active');
    page.reload();
  },
});
