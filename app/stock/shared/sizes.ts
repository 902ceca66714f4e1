// The quantities of a style by colour and size, each with its signs. Their look is in `sizes.css`.
import { $, type ServerRecord } from 'core';
import { draw, text } from 'kit';
import { bindQuantities } from './quantities';
import markup from './sizes.html';

/** Makes the quantities work that `drawSizes` draws into this place. */
export function bindSizes(place: string, options: Parameters<typeof bindQuantities>[1]): void {
  $(document.body).append(markup);
  bindQuantities(place, options);
}

/** The width of a column for these names: about that of the longest one. */
function widthFor(names: string[]): string {
  const widths = names.map((name) => [...name].reduce((sum, sign) => sum + (sign > '\u2e80' ? 1 : 0.66), 0));
  return `${Math.max(...widths)}em`;
}

/** Draws a style's quantities, `num`, with their sizes under each colour. */
export function drawSizes(place: HTMLElement, cells: ServerRecord[]): void {
  const colors = new Map<string, ServerRecord[]>();
  for (const cell of cells) colors.set(cell.color_id, [...(colors.get(cell.color_id) ?? []), cell]);
  const rows = [...colors.values()].map((sizes) => ({ color_name: sizes[0]!.color_name, sizes }));
  place.style.setProperty('--longest-name', widthFor(cells.map((cell) => text(cell, 'size_name'))));
  draw(place, 'color', rows);
  for (const [at, { sizes }] of rows.entries()) draw($(place).find('.cells').eq(at), 'cell', sizes);
}
