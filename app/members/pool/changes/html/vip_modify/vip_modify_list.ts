/*
 * Shows requests, opens the page that adds one, and passes a tapped row's USER_ID on, from which
 * the detail page tells whether the request is the user's own.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { openRequest, requests } from '../../_requests';

/** The user's own requests to change members' data. */
export const page = definePage({
  ready: () => requests.showRequests({ 全部: '', 待审批: '0' }),

  onRightBtnClick: () =>
    VekApiUI.openWindow('base', 'add_vip_modify', { title: '添加申请', content: 'html/vip_modify/add_vip_modify' }),

  onItemClick: (request: ServerRecord) =>
    openRequest(request, 'html/vip_modify/vip_modify_detail', { user_id: text(request, 'USER_ID') }),
});
