import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list } from 'kit';

let members: ReturnType<typeof list>;
let order = '2';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    members = list({
      service: 'MiraBrelService.Vip.QueryVipListService',
      query: (element) => ({ select_type: element.getAttribute('kind'), order_column: order }),
      search: 'check_name',
      fields: ({ vip_name }) => ({ greeting: `${vip_name} <您好>` }),
    });
  },
  show(tab: string) {
    $('.vektabcontent').removeClass('active').eq(Number(tab)).addClass('active');
  },
  sort(column: string) {
    order = column;
    members.reload();
  },
  open({ vip_id, vip_name }: ServerRecord) {
    $('#opened').text(`${vip_id} ${vip_name}`);
  },
});
