import { $, Brel, definePage, getParameter, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { runOption, showConcern } from '../../../_options';
import { showBehind } from '../../_behind';

/** The members behind a count of one clerk, or of all clerks of the store. */
export const page = definePage({
  ready() {
    $('.sort-bar').remove();
    const { USERID: user_id, DEPARTID: depotId } = VekApi.getLoginUser();
    const given = (name: string) => getParameter(name) ?? '';
    showBehind({
      service: 'mira-service-mobile/api/mobile/analyse/query/sub',
      paging: (pageIndex, pageSize) => ({ pageIndex, pageSize }),
      query: (search) => ({
        user_id,
        depotId,
        clerkId: given('clerkId'),
        date: given('date'),
        qryName: given('qryName'),
        search,
        method_type: 'GET',
      }),
    });
  },

  onVipOpClick(member: ServerRecord, tile: HTMLElement) {
    if (tile.getAttribute('type') === 'concern') void page.vipConcern(member, tile);
    else runOption(member, tile);
  },

  /** The member is followed for the clerk who looks after her, even when somebody else taps. */
  async vipConcern(member: ServerRecord, tile: HTMLElement) {
    const [vip_id, clerk] = [text(member, 'vip_id'), text(member, 'clerk_id')];
    const concern = await Brel.user.vipConcern(vip_id, $(tile).closest('.vek-grid').attr('concern'), clerk);
    if (concern === undefined) return;
    if (!clerk || clerk === VekApi.getLoginUser().USERID) VekApiUI.sendEvent('onVipConcern', { vip_id, concern });
    else showConcern(vip_id, concern);
  },
});
