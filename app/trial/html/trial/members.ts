/*
 * Lists members under two tabs, with search and sorting. `ready` creates the list, and `sort` and
 * `refresh` act on that same list, so they need `ready` to have run.
 */
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list } from 'kit';

let members: ReturnType<typeof list>;
let order = '2';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.tabs').createVekTab({
      tabs: [
        { name: '全部', attr: { val: '' } },
        { name: '新会员', attr: { val: '1' } },
      ],
    });
    members = list({
      service: 'MiraBrelService.Vip.QueryVipListService',
      query: ({ page: pageindex, size: pagesize, search, tab }) => ({
        pageindex,
        pagesize,
        user_id: VekApi.getLoginUser().USERID,
        select_type: tab,
        check_name: search,
        vip_extend_id: '',
        order_column: order,
        order_type: '1',
      }),
      fields: ({ vip_name }) => ({ greeting: `${vip_name} <您好>` }),
    });
  },
  sort(column: string) {
    // Comes before the reload, because the query reads `order` when it builds its parameters.
    order = column;
    members.reload();
  },
  refresh: () => members.refresh(),

  open({ vip_id, vip_name }: ServerRecord) {
    $('#opened').text(`${vip_id} ${vip_name}`);
  },
});
