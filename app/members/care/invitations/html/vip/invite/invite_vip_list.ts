/*
 * Lists members who bought after an invitation, for the clerk, store and period that the opener
 * passes on. Rows use the shared member description and can unfold the option tiles, whose taps go
 * to `runOptionForClerk`. Searching reloads the list with the trimmed keyword.
 */
import { Brel, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { runOptionForClerk, tilesFor, toggleOptions } from '../../../../../_options';
import { describeMember } from '../../../../../shared/memberRow';
import { showSearched } from '../../../../_search';
import { clerkId, departmentId, path, periodOf } from '../../../_invitations';

let members: List<ServerRecord>;

/** The members who have bought something after they were invited. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    members = list({
      service: `${path}/page/query/vip/list`,
      pageSize: 15,
      row: 'member',
      query: ({ page: pageIndex, size: pageSize, search }) => ({
        pageIndex,
        pageSize,
        departmentId,
        clerkId,
        keyword: search.trim(),
        ...periodOf(device.page.params),
      }),
      fields: (member) => ({ ...describeMember(member), hasOptions: true }),
    });
    // `members.refresh` is read at this moment, so the list must exist before the callback is
    // registered.
    VekApiUI.addEventCallback('upImg', members.refresh, device.page.window, device.page.frame);
  },

  doSearch(typed?: string) {
    showSearched(typed);
    members.reload();
  },

  openMember(member: ServerRecord, row: HTMLElement) {
    const vip_id = text(member, 'vip_id');
    // The follow state is taken from the row's attribute, not from the record, and is empty when
    // the attribute is missing.
    const concern = row.getAttribute('concern') ?? '';
    if (!vip_id) return;
    VekApiUI.openWindow('base', 'vipDetailWin', {
      title: '会员详情',
      content: 'html/vip/index',
      vip_id,
      concern,
      isShowBtns: false,
    });
  },

  toggleOptions: (member: ServerRecord, button: HTMLElement) =>
    toggleOptions(member, button, (row) => tilesFor(member, row, Brel.VipOpts.getVipOptions())),

  onVipOpClick: runOptionForClerk,
});
