// The counted quantities of a style, by colour and size. The server has each one as soon as its field is left.
import { $, type ServerRecord, VekApi } from 'core';
import { number, request, rowsOf, text } from 'kit';
import { digits, savedText } from '../shared/quantities';
import { bindSizes, drawSizes } from '../shared/sizes';
import { giveUp, send } from '../shared/changes';

interface Options {
  p0670_id: string;
  /** The server has a new count of this SKU, which is so much more than before. */
  saved: (sku: ServerRecord, change: number, field: HTMLInputElement) => void;
  /** The server may have one: the counts are loaded anew. */
  readAnew: () => unknown;
}

/** The counts of a style's version, by colour and size. */
export const countsOf = (style_id: string, STYLEVER_ID: string, P0670_ID: string) => ({
  service: 'keloBrelService.service.clothing.QueryStockCheckStyleDetailService',
  params: { style_id, P0670_ID, STYLEVER_ID },
});

async function countNow(p0670_id: string, sku: ServerRecord): Promise<number | undefined> {
  const { service, params } = countsOf(text(sku, 'style_id'), text(sku, 'stylever_id'), p0670_id);
  const { success, msg, data } = await request(service, params);
  if (!success) return giveUp(msg || '获取盘点数量失败');
  const isThis = (one: ServerRecord) => ['color_id', 'size_id'].every((name) => text(one, name) === text(sku, name));
  return number(rowsOf(data).find(isThis), 'size_nums');
}

/** Who types a 0 says that there are none. By the minus sign, or an empty field, a count is only taken back. */
const saysNone = (field: HTMLInputElement) => /^0+$/.test(field.value.trim());

/** Makes the counts work that `showCounts` draws into this place. */
export function startCounts(place: string, { p0670_id, saved, readAnew }: Options): void {
  $(place).on('focusin', '.quantity', ({ currentTarget }) => currentTarget.select());
  bindSizes(place, {
    typing: digits,
    read: Number,
    show: (count, field) => (count || saysNone(field) ? String(count) : ''),
    saved: (field, change, sku) => saved(sku, change, field),
    current: (sku) => countNow(p0670_id, sku),
    async save(NUMS, field, sku) {
      const [before, isNone] = [savedText(field), saysNone(field)];
      if (before ? NUMS === Number(before) : !NUMS && !isNone) return false;
      const [COLOR_ID, SIZE_ID, STYLEVER_ID, STYLE_ID] = ['color_id', 'size_id', 'stylever_id', 'style_id'].map((name) =>
        text(sku, name),
      );
      const keys = { COLOR_ID, SIZE_ID, STYLEVER_ID, STYLE_ID };
      const sent = { ...keys, DEPOT_ID: VekApi.getLoginUser().DEPARTID, NUMS, P0670_ID: p0670_id };
      const put = () => send({ service: 'B585', params: sent, failed: '保存盘点数量失败', readAnew });
      // The server takes the first 0 for a correction of the pieces that it has.
      return (await put()) && (!isNone || !Number(before) || put());
    },
  });
}

export function showCounts(place: HTMLElement, cells: ServerRecord[]): void {
  drawSizes(
    place,
    cells.map((cell) => ({ ...cell, num: text(cell, 'bill_nums', 'size_nums') })),
    '-',
  );
}
