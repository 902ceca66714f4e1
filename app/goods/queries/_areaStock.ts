// For the two pages that show where else a size is: the heading, and a tab each for stores and warehouses.
import { $, VekApiUI } from 'core';
import { draw, record } from 'kit';
import markup from './_areaStock.html';

/** Remembers how far each tab was scrolled. */
function keepPositions(): (pane: HTMLElement) => void {
  const positions = new Map<HTMLElement, number>();
  let shown: HTMLElement;
  window.addEventListener('scroll', () => positions.set(shown, window.scrollY), { passive: true });
  return (pane) => {
    shown = pane;
    window.scrollTo(0, positions.get(pane) ?? 0);
  };
}

/** Lays the page out, with a `list` in each tab. `second` is the name of the figure beside the available pieces. */
export function drawAreaPage(second: string): void {
  $(document.body).prepend(markup);
  const scrollBack = keepPositions();
  $('.tabs').createVekTab({
    borderBottom: true,
    tabs: [
      { name: '店铺', attr: { val: 11 } },
      { name: '仓库', attr: { val: 10 } },
    ],
    onCreateTabContent: (pane, { name }) => draw(pane, 'pane', { name, second }),
    onTabSelected: (_, pane) => scrollBack(pane),
  });
  VekApiUI.initLayout();
  record({
    service: 'keloBrelService.clothing.QueryClothingAreaStockTitleDataService',
    query: { clothing_id: device.page.params.clothing_id },
    at: '.heading',
    row: 'heading',
  });
}

export function showTotals(list: HTMLElement, free: string | number, second: string | number): void {
  const row = $(list).prev('.total');
  row.find('.kp-stock').text(free);
  row.find('.now-stock').text(second);
}
