import { $, Brel, checkStoreManager, getVekGrideHtml, onCommonVipOpClick, VekApiUI, type ServerRecord } from 'core';
import { read } from './_facts';

/** Shows in a grid what the user can do for the member. A tap runs the page's `onVipOpClick`. */
export async function drawOptions(grid: JQuery, member: ServerRecord, concern: string): Promise<void> {
  grid.data('record', member).attr({ vip_id: read(member, 'vip_id'), concern });
  if (!grid.is(':empty')) return;
  const items = Brel.VipOpts.getVipOptionsByUser({ depot_manager: await checkStoreManager() });
  grid.html(getVekGrideHtml({ col: 5, items, tap: 'onVipOpClick' }));
}

/** Does what a tile of the grid says, and tells all pages when the user follows the member now or does so no more. */
export function runOption(member: ServerRecord, tile: HTMLElement): void {
  const is_vip_concern = $(tile).closest('.vek-grid').attr('concern');
  void onCommonVipOpClick(tile.getAttribute('type')!, { ...member, is_vip_concern }, (code, concern) => {
    if (code === 'concern') VekApiUI.sendEvent('onVipConcern', { vip_id: read(member, 'vip_id'), concern });
  });
}

/** Rows and grids have the member's `vip_id`, and `concern` "0" while the user follows her. */
VekApiUI.addEventCallback('onVipConcern', ({ vip_id, concern }) =>
  $('[vip_id]').filter((_, element) => element.getAttribute('vip_id') === vip_id).attr('concern', concern));
