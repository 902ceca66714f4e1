/*
 * Lists the groups from the server and opens the tapped one in the window `inspection_detail`,
 * which gets the store and the group as parameters.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, worded } from 'kit';
import { depot_info, services } from '../../_visit';

/** The groups of items that an inspector can evaluate. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({ service: worded(`${services}.VqQueryCkDepotGroupService`, '获取巡店模板列表失败') });
  },

  openGroup(group_info: ServerRecord) {
    const params = { title: '选择明细', content: 'html/depot/inspection_detail', depot_info, group_info };
    VekApiUI.openWindow('base', 'inspection_detail', params);
  },
});
