import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, recordOf, request, text } from 'kit';
import { describeMember } from '../../../shared/memberRow';

let members: List<ServerRecord>;

/** The members who come often, as the server has picked them for the store: in this period and in the last. */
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

  /** The list follows a change of the tab by itself. */
  onTabClick: (_type: string, isNew: boolean) => isNew || members.reload(),

  openMember: (member: ServerRecord) =>
    VekApiUI.openWindow('base', 'vip_buy_history', {
      title: '购买纪录',
      content: 'html/vip/vip_buy_history',
      vip_id: text(member, 'vip_id'),
      query_type: $('.common-tab.active').attr('val'),
    }),
});
