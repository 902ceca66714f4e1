import { $, Brel, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { runOption, showConcern, tilesFor, toggleOptions } from '../../../../../_options';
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
    VekApiUI.addEventCallback('upImg', members.refresh, device.page.window, device.page.frame);
  },

  doSearch(typed?: string) {
    showSearched(typed);
    members.reload();
  },

  openMember(member: ServerRecord, row: HTMLElement) {
    const vip_id = text(member, 'vip_id');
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

  async onVipOpClick(member: ServerRecord, tile: HTMLElement) {
    if (tile.getAttribute('type') !== 'concern') return runOption(member, tile);
    // Here the member is followed for the clerk who looks after her.
    const [vip_id, clerk] = [text(member, 'vip_id'), text(member, 'clerk_id')];
    const state = $(tile).closest('.vek-grid').attr('concern');
    const concern = await Brel.user.vipConcern(vip_id, state, clerk);
    if (concern === undefined) return;
    // Other pages show whom the user follows, not whom a colleague follows.
    if (clerk && clerk !== String(VekApi.getLoginUser().USERID)) showConcern(vip_id, concern);
    else VekApiUI.sendEvent('onVipConcern', { vip_id, concern });
  },
});
