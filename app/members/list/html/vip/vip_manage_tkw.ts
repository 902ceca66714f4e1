import { changePage, VekApi, VekApiUI } from 'core';
import type { memberList } from '../../_memberList';

changePage<typeof memberList>({
  /** This edition shows the member's record in the user's own store. */
  toVipDetail(_row, vip_id) {
    if (!vip_id) return;
    const depot_id = VekApi.getLoginUser().DEPARTID;
    VekApiUI.openWindow('base', 'vipDetailWin', { title: '会员详情', content: 'html/vip/index', vip_id, depot_id });
  },
});
