import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, recordOf, request, text } from 'kit';
import { describeMember } from '../../../shared/memberRow';

let members: List<ServerRecord>;

/** The members who come often. The server has picked them for the store, for this period and for the last one. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    members = list({
      service: 'keloBrelService.vipPush.PosQueryHighFreqVipPushService',
      pageSize: 10,
      row: 'member',
      query: ({ page: pageindex, size: pagesize, tab: query_type }) => ({ pageindex, pagesize, user_id, depot_id, query_type }),
      fields: (member) => ({ ...describeMember(member), onlyOpens: true }),
      loaded: ({ page: number }) => number === 1 && page.getCounts(),
    });
    VekApiUI.addEventCallback('upImg', members.refresh, device.page.window, device.page.frame);
  },

  async getCounts(): Promise<void> {
    const depot_id = VekApi.getLoginUser().DEPARTID;
    const { success, msg, data } = await request('keloBrelService.vipPush.PosQueryVipPushNumService', { depot_id });
    if (!success) return void VekApiUI.showToast(msg || '获取数据失败');
    for (const name of ['now_num', 'now_date', 'last_num', 'last_date']) $(`[name="${name}"]`).text(text(recordOf(data), name));
  },

  /** After a change of the tab the list loads by itself. This is for a tap on the tab that is already open. */
  onTabClick: (_type: string, isNew: boolean) => isNew || members.reload(),

  openMember: (member: ServerRecord) =>
    VekApiUI.openWindow('base', 'vip_buy_history', {
      title: '购买纪录',
      content: 'html/vip/vip_buy_history',
      vip_id: text(member, 'vip_id'),
      query_type: $('.common-tab.active').attr('val'),
    }),
});
