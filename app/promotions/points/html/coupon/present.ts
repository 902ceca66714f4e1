/*
 * Shows the changes of a member's points page by page, for the `vip_id` given to the window.
 * `ready` calls `drawList` through `page`, so the list can be replaced on its own while the
 * layout's set-up stays.
 */
import { definePage, VekApiUI } from 'core';
import { list } from 'kit';
import { changeFields } from '../../_pointsChange';

const { vip_id } = device.page.params;

/** The points that a member has earned and spent, the newest first. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.drawList();
  },

  drawList() {
    list({
      service: 'miraBillsVipService.vip.archives.QueryPageVipScoreRecordByVip',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({
        v1: {
          filterFields: [
            { key: 'sortby', value: 'score_date|desc' },
            { key: 'vip_id', value: vip_id },
          ],
          pageIndex,
          pageNumber: pageIndex,
          pageSize,
          showPageNo: true,
        },
      }),
      fields: changeFields,
    });
  },
});
