// The counted quantities of a style, by colour and size. Each one is saved as soon as its field is left.
import { type ServerRecord, VekApi } from 'core';
import { number, request, rowsOf, text } from 'kit';
import { digits } from '../shared/quantities';
import { bindSizes, drawSizes } from '../shared/sizes';
import { giveUp, send } from '../shared/changes';

interface Options {
  p0670_id: string;
  /** Called when the server has a new count of this SKU. `change` is the difference to the former count. */
  saved: (sku: ServerRecord, change: number, field: HTMLInputElement) => void;
  /** Called to load the counts anew, when the server may have a new one although no answer came. */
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

/** Makes the counts work that `showCounts` draws into this place. */
export function startCounts(place: string, { p0670_id, saved, readAnew }: Options): void {
  bindSizes(place, {
    typing: digits,
    read: Number,
    saved: (field, change, sku) => saved(sku, change, field),
    current: (sku) => countNow(p0670_id, sku),
    save(NUMS, _field, sku) {
      const [COLOR_ID, SIZE_ID, STYLEVER_ID, STYLE_ID] = ['color_id', 'size_id', 'stylever_id', 'style_id'].map((name) =>
        text(sku, name),
      );
      const keys = { COLOR_ID, SIZE_ID, STYLEVER_ID, STYLE_ID };
      const params = { ...keys, DEPOT_ID: VekApi.getLoginUser().DEPARTID, NUMS, P0670_ID: p0670_id };
      return send({ service: 'B585', params, failed: '保存盘点数量失败', readAnew });
    },
  });
}

export const showCounts = (place: HTMLElement, cells: ServerRecord[]): void =>
  drawSizes(
    place,
    cells.map((cell) => ({ ...cell, num: Number(text(cell, 'bill_nums', 'size_nums')) })),
  );
