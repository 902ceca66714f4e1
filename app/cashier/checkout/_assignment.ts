import { $, type ServerRecord, VekApi, VekApiUI } from 'core';
import { number, save, text } from 'kit';

// For the pages that give each line the place that ships it and the address that it goes to.

export const ownStore = (): string => String(VekApi.getLoginUser().DEPARTID);

export const supplyOf = (line: ServerRecord) => ({
  quota: number(line, 'STOCK_QUOTA_NUM'),
  bdiQuota: number(line, 'STOCK_BDI_QUOTA_NUM'),
  saleable: number(line, 'CANSALES_NUMS'),
});

/** A city that is also a province is named once. */
export const regionText = (parts: string[]): string => [...new Set(parts)].join('');
export const regionOf = (address: ServerRecord): string[] =>
  ['c_province', 'c_city', 'c_region'].map((name) => text(address, name));
export const addressText = (address: ServerRecord): string => regionText(regionOf(address)) + text(address, 'c_address');

/** Writes the store's free stock into the lines on the screen. */
export async function getCanSaleStock(lines: ServerRecord[]): Promise<void> {
  const stocks = await VekApi.Pos.getStocks(lines.map((line) => text(line, 'CLOTHING_ID')));
  for (const row of stocks ?? []) {
    $('.can-sell')
      .filter((_, field) => field.dataset.sku === text(row, 'clothing_id'))
      .text(number(row, 'ava_nums'));
  }
}

/** Saves, tells the pages below by an event, and leaves. `repeatable` as for `save`. */
export async function saveAndLeave(
  service: string,
  params: object,
  what: { done: string; failed: string; repeatable: boolean },
  event: string,
): Promise<void> {
  if (await save({ service, params, ...what, close: true })) VekApiUI.sendEvent(event);
}
