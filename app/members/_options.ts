import { $, Brel, checkStoreManager, getVekGrideHtml, onCommonVipOpClick, type ServerRecord } from 'core';

/** Fills a grid with what the user can do for a member. A tap runs the page's `onVipOpClick` with the tile. */
export async function drawOptions(grid: JQuery): Promise<void> {
  const items = Brel.VipOpts.getVipOptionsByUser({ depot_manager: await checkStoreManager() });
  grid.html(getVekGrideHtml({ col: 5, items, tap: 'onVipOpClick' }));
}

/** Does what a tile of the grid says. The grid keeps in `concern` whether the user follows the member. */
export function runOption(tile: HTMLElement, member: ServerRecord, followed?: (concern: string) => void): void {
  const grid = $(tile).closest('.vek-grid');
  const info = { ...member, is_vip_concern: grid.attr('concern') };
  void onCommonVipOpClick(tile.getAttribute('type')!, info, (code, concern) => {
    if (code !== 'concern') return;
    grid.attr('concern', concern);
    followed?.(concern);
  });
}
