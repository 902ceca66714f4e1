import $ from 'jquery';
import { scrollByMouse } from './press';

declare global {
  interface JQuery<TElement = HTMLElement> {
    /**
     * Keeps the cells of the classes `fixed-cell-left` and `fixed-cell-right` in view while the table scrolls sideways.
     * For this the cells are copied into a table at each edge, whose rows have the attributes and records of the
     * original rows. Call this again after the rows have changed, and with true after the head has changed.
     */
    initeFixtable(inithead?: boolean): this;
  }
}

const sides = ['left', 'right'] as const;
type Side = (typeof sides)[number];

function sideTable(area: JQuery, side: Side): JQuery {
  const table = area.children(`.fixed-table-${side}`);
  if (table.length) return table;
  return $(
    `<div class="cust-table fixed-table-${side}"><div class="table-head"></div><div class="table-body"></div></div>`,
  ).appendTo(area);
}

function copyRow(row: HTMLElement, side: Side): HTMLElement {
  const copy = row.cloneNode() as HTMLElement;
  const cells = $(row).children(`.fixed-cell-${side}`);
  $.data(copy, 'record', $.data(row, 'record'));
  // Otherwise the Tab key would stop at the row and at each of its copies.
  if (copy.matches('[tap]')) copy.tabIndex = -1;
  copy.append(...cells.clone(true).removeClass('dn'));
  cells.addClass('dn');
  return copy;
}

/**
 * Gives the parts of each row the same height. All are measured before any is changed, so that the browser calculates
 * the layout only once.
 */
function level(lines: HTMLElement[][]): void {
  const heights = lines.map((parts) => parts.map((part) => part.getBoundingClientRect().height));
  lines.forEach((parts, index) => {
    const height = Math.max(...heights[index]);
    if (heights[index].some((own) => height - own > 0.01)) $(parts).css('height', height);
  });
}

$.fn.initeFixtable = function (this: JQuery, inithead) {
  this.find('.table-main-con')
    .addBack('.table-main-con')
    .each((_, element) => {
      // With the focus on the area, the arrow keys scroll it.
      const area = $(element).attr('tabindex', 0);
      scrollByMouse(element);
      const tables = sides.map((side) => sideTable(area, side));
      const hasHead = tables.some((table) => table.children('.table-head').children().length);
      const sections = inithead === true || !hasHead ? ['.table-head', '.table-body'] : ['.table-body'];
      level(
        sections.flatMap((section) => {
          const rows = area.children('.table-main').children(section).children('.table-row').toArray();
          const copies = sides.flatMap((side, index) => {
            const place = tables[index].children(section).empty();
            if (!place.length || !rows.some((row) => row.querySelector(`.fixed-cell-${side}`))) return [];
            const made = rows.map((row) => copyRow(row, side));
            place[0].append(...made);
            return [made];
          });
          return rows.map((row, index) => [row, ...copies.map((made) => made[index])]);
        }),
      );
    });
  return this;
};
