// The counted quantities of a style, by colour and size. The server has each one as soon as its field is left.
import { $, type ServerRecord, VekApi } from 'core';
import { text } from 'kit';
import { digits, savedText } from '../shared/quantities';
import { bindSizes, drawSizes } from '../shared/sizes';
import { send } from '../shared/turns';

interface Options {
  p0670_id: string;
  /** The server has a new count of this SKU, which is so much more than before. */
  saved: (sku: ServerRecord, change: number, field: HTMLInputElement) => void;
  /** It may have one: the counts are to be loaded anew. */
  unsure: () => unknown;
}

/** Makes the counts work that `showCounts` draws into this place. */
export function startCounts(place: string, { p0670_id, saved, unsure }: Options): void {
  $(place).on('focusin', '.quantity', ({ currentTarget }) => currentTarget.select());
  bindSizes(place, {
    typing: digits,
    read: Number,
    show: (count) => String(count || ''),
    saved: (field, change, sku) => saved(sku, change, field),
    async save(NUMS, field, sku) {
      // An empty field is a count of 0.
      if (NUMS === Number(savedText(field))) return true;
      const [COLOR_ID, SIZE_ID, STYLEVER_ID, STYLE_ID] = ['color_id', 'size_id', 'stylever_id', 'style_id'].map((name) =>
        text(sku, name),
      );
      const keys = { COLOR_ID, SIZE_ID, STYLEVER_ID, STYLE_ID };
      const sent = { ...keys, DEPOT_ID: VekApi.getLoginUser().DEPARTID, NUMS, P0670_ID: p0670_id };
      return send('B585', sent, '保存盘点数量失败', unsure);
    },
  });
}

export function showCounts(place: HTMLElement, cells: ServerRecord[]): void {
  drawSizes(
    place,
    cells.map((cell) => ({ ...cell, num: text(cell, 'bill_nums', 'size_nums') })),
  );
}
