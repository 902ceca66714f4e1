import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, text, worded } from 'kit';
import { depot_id, depot_info, group_id, group_info, isSet, services } from '../../_visit';

const { depot_name, group_name } = device.page.params;

/** The items of a group. One is evaluated after the other. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.depot-name').text(depot_name || text(depot_info, 'department_name'));
    $('.group-name').text(group_name || text(group_info, 'name'));
    list({
      service: worded(`${services}.VqQueryCkDepotDetailService`, '获取巡店模板明细列表失败'),
      query: { depot_id, group_id },
      fields: (item) => ({ takesPhoto: isSet(item, 'isPicture'), takesVideo: isSet(item, 'isVideo') }),
    });
  },

  openItem(group_detail: ServerRecord) {
    const params = { title: '巡店评价', content: 'html/depot/inspection_commit', depot_info, group_info, group_detail };
    VekApiUI.openWindow('base', 'inspection_commit', params);
  },
});
