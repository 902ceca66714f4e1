import { definePage, type ServerRecord } from 'core';
import { text } from 'kit';
import { openRequest, requests } from '../../_requests';

/** The requests that an approver has to decide, and those that are decided. */
export const page = definePage({
  ready: () => requests.showRequests({ 待审批: '0', 已审批: '1,2' }),

  onItemClick: (request: ServerRecord) =>
    openRequest(request, 'html/vip_modify/vip_approval_detail', { state: text(request, 'STATE') }),
});
