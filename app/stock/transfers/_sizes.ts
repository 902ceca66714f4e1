// The quantities of a style on a transfer, by colour and size. Each change is saved at once.
import { $, type ServerRecord, typedNumber, Vek } from 'core';
import { draw, text } from 'kit';
import { cellsOf, type LineKeys, loadMatrix } from '../shared/matrix';
import { bindQuantities, savedText } from '../shared/quantities';
import { send } from '../shared/turns';
import markup from './_sizes.html';

interface Options {
  /** How many decimals a quantity has. */
  decimals: () => number;
  /** The server has a new quantity, and the place shows it. */
  saved: (field: HTMLInputElement, change: number) => void;
  /** It may have one: the sizes are to be loaded anew. */
  unsure: () => unknown;
}

/** Makes the quantities work that `showSizes` draws into this place. */
export function startSizes(place: string, { decimals, saved, unsure }: Options): void {
  $(document.body).append(markup);
  bindQuantities(place, {
    savesAlways: true,
    typing: (typed) => typedNumber(typed, { min: 0, max: 99999, decimal: decimals() }),
    read: (typed) => Vek.getFloatValue(typed, decimals()),
    show: (quantity) => String(quantity || ''),
    saved,
    save(nums, field) {
      const { p0670_id, color_id, size_id, style_id, stylever_id } = $(field).closest('.cell').data('record');
      const v1 = { color_id, size_id, style_id, stylever_id, p0670_id, nums };
      return send('miraBillsBusinessService.Bill.SaveSubMoveNotice', { v1 }, '保存数量失败', unsure);
    },
  });
}

const loads = new WeakMap<Element, object>();

/** Loads the sizes of a line and draws them. What cannot be had can be asked for again. */
export async function showSizes(place: HTMLElement, line: LineKeys, drawn: () => void): Promise<void> {
  const own = {};
  loads.set(place, own);
  $(place).addClass('loading');
  const matrix = await loadMatrix(line, { heads: 'B342', colors: 'B341' });
  if (loads.get(place) !== own) return;
  $(place).removeClass('loading').empty();
  const cells = typeof matrix === 'string' ? [] : cellsOf(matrix, line);
  if (!cells.length) {
    const note = $('<div class="nodata failed" tap="" role="button">').text('获取商品明细数据失败，点击重新获取');
    return void note.on('click', () => void showSizes(place, line, drawn)).appendTo(place);
  }
  drawCells(
    place,
    cells.map((cell) => ({ ...cell, p0670_id: line.p0670_id })),
  );
  drawn();
}

/** Draws a style's quantities, `num`, with their sizes under each colour. */
export function drawCells(place: HTMLElement, cells: ServerRecord[]): void {
  const colors = new Map<string, ServerRecord[]>();
  for (const cell of cells) colors.set(cell.color_id, [...(colors.get(cell.color_id) ?? []), cell]);
  const rows = [...colors.values()].map((sizes) => ({ color_name: sizes[0]!.color_name, sizes }));
  draw(place, 'color', rows);
  for (const [at, { sizes }] of rows.entries()) {
    draw($(place).find('.cells').eq(at), 'cell', sizes, (cell) => ({
      shown: Number(text(cell, 'num')) ? text(cell, 'num') : '',
    }));
  }
}

/** The pieces that stand in the sizes of a place, as the server has them. */
export function piecesIn(place: string | HTMLElement, decimals: number): number {
  const fields = $(place as HTMLElement).find<HTMLInputElement>('.quantity');
  const sum = fields.toArray().reduce((all, field) => all + (Number(savedText(field)) || 0), 0);
  return Vek.getFloatValue(sum, decimals);
}
