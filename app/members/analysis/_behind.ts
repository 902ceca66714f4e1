import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { request } from 'kit';
import { memberList, refreshOnChange, showMembers } from '../list/_memberList';

interface Behind {
  service: string;
  /** The parameters for the page's number and size, as the service names them. */
  paging(page: number, size: number): ServerRecord;
  query(search: string): ServerRecord;
}

/** Lists the members behind a figure of the analysis. */
export function showBehind({ service, ...asking }: Behind): void {
  // The tapped figure already says which members the list is about.
  $('.input-btn').remove();
  refreshOnChange();
  showMembers({ service: (query) => request(service, query), pageSize: 10, ...asking });
}

definePage({
  toVipDetail(row: HTMLElement, vip_id: string) {
    if (!vip_id) return;
    const concern = row.getAttribute('concern') ?? '';
    VekApiUI.openWindow('base', 'vipDetailWin', { title: '会员详情', content: 'html/vip/index', vip_id, concern });
  },
} satisfies Partial<typeof memberList>);
