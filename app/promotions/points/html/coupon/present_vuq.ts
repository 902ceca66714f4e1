/*
 * Replaces `drawList` of the points record with a list from another service. Its two tabs send 0
 * or 1 as `type`, and `changeFields` still prepares the rows.
 */
import { changePage } from 'core';
import { list } from 'kit';
import { changeFields } from '../../_pointsChange';
import type { page } from './present';

const { vip_id: vipId } = device.page.params;

changePage<typeof page>({
  drawList() {
    list({
      service: 'mira-service-mobile/api/mobile/vip/sub/score',
      tabs: { 近半年记录: 0, 全部记录: 1 },
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, tab }) => ({ pageIndex, pageSize, vipId, type: tab }),
      fields: changeFields,
    });
  },
});
