// The quantities of a style on a transfer, by colour and size. Each change is saved at once.
import { $, typedNumber, Vek } from 'core';
import { cellsOf, type LineKeys, loadMatrix } from '../shared/matrix';
import { savedText } from '../shared/quantities';
import { bindSizes, drawSizes } from '../shared/sizes';
import { send } from '../shared/changes';

interface Options {
  /** How many decimals a quantity has. */
  decimals: () => number;
  /** Called when the server has a new quantity and the field shows it. */
  saved: (field: HTMLInputElement, change: number) => void;
  /** Called to load the sizes anew, when the server may have a new quantity although no answer came. */
  readAnew: () => unknown;
}

const codes = { heads: 'B342', colors: 'B341' };

/** Makes the quantities work that `showSizes` draws into this place. */
export function startSizes(place: string, { decimals, saved, readAnew }: Options): void {
  bindSizes(place, {
    savesAlways: true,
    typing: (typed) => typedNumber(typed, { min: 0, max: 99999, decimal: decimals() }),
    read: (typed) => Vek.getFloatValue(typed, decimals()),
    show: (quantity) => String(quantity || ''),
    saved,
    save(nums, _field, { p0670_id, color_id, size_id, style_id, stylever_id }) {
      const v1 = { color_id, size_id, style_id, stylever_id, p0670_id, nums };
      const service = 'miraBillsBusinessService.Bill.SaveSubMoveNotice';
      return send({ service, params: { v1 }, failed: '保存数量失败', readAnew });
    },
  });
}

const loads = new WeakMap<Element, object>();

/** Loads the sizes of a line and draws them. After a failure the clerk can try again. */
export async function showSizes(place: HTMLElement, line: LineKeys, drawn: () => void): Promise<void> {
  const own = {};
  loads.set(place, own);
  $(place).empty().addClass('loading');
  const matrix = await loadMatrix(line, codes);
  if (loads.get(place) !== own) return;
  $(place).removeClass('loading');
  const cells = typeof matrix === 'string' ? [] : cellsOf(matrix, line);
  if (!cells.length) {
    const note = $('<div class="nodata failed" tap="" role="button">').text('获取商品明细数据失败，点击重新获取');
    return void note.on('click', () => void showSizes(place, line, drawn)).appendTo(place);
  }
  drawSizes(
    place,
    cells.map((cell) => ({ ...cell, num: Number(cell.num) ? cell.num : '', p0670_id: line.p0670_id })),
  );
  drawn();
}

/** The number of pieces in the sizes of a place, as the server has them. */
export function piecesIn(place: string | HTMLElement, decimals: number): number {
  const fields = $(place as HTMLElement).find<HTMLInputElement>('.quantity');
  const sum = fields.toArray().reduce((all, field) => all + (Number(savedText(field)) || 0), 0);
  return Vek.getFloatValue(sum, decimals);
}
