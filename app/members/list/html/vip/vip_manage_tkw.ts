import { changePage, VekApi, VekApiUI } from 'core';
import type { memberList } from '../../_memberList';

changePage<typeof memberList>({
  /** This edition shows a member as the user's store knows her. */
  toVipDetail(_row, vip_id) {
    if (!vip_id) return;
    const depot_id = VekApi.getLoginUser().DEPARTID;
    VekApiUI.openWindow('base', 'vipDetailWin', { title: '会员详情', content: 'html/vip/index', vip_id, depot_id });
  },
});
