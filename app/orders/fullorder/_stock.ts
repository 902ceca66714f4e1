import { $, type RequestResult } from 'core';
import { number, recordOf, request } from 'kit';
import { ownStore } from '../_user';

/** The stock by SKU. It is asked for once, however many lines show it. */
const stocks = new Map<string, Promise<RequestResult>>();

export const forgetStocks = (): void => stocks.clear();

async function fill(place: HTMLElement): Promise<void> {
  const clothing_id = place.getAttribute('clothing_id')!;
  const service = 'Vek.Mira.API.dll/Vek.Mira.API/Mira_Output_DepotSkuStockInfo';
  if (!stocks.has(clothing_id)) stocks.set(clothing_id, request(service, { department_id: ownStore(), clothing_id }));
  const { success, data } = await stocks.get(clothing_id)!;
  // A stock that could not be read must not look like sold out: the clerk would reject the order.
  $(place)
    .text(success ? number(recordOf(data), 'stocknums') : '获取失败，重试')
    .attr('tap', success ? null : 'retryStock')
    .toggleClass('text-danger', !success);
}

/** Writes what the store has now into every element of the class `stock`, by its attribute `clothing_id`. */
export function showStocks(): void {
  for (const place of $('.stock')) void fill(place);
}

export function retryStock(_record: unknown, place: HTMLElement): void {
  stocks.delete(place.getAttribute('clothing_id')!);
  showStocks();
}
