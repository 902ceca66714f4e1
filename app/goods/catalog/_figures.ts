import { $, type ServerRecord } from 'core';
import { failureBlock, figure, number } from 'kit';

/** The elements that show stock and sales, by their `name`, with the fields of the replies that fill them. */
export const stockFields = { depot_stock: 'DEPOT_STOCK', company_stock: 'DEALER_STOCK', nation_stock: 'NATION_STOCK' };
export const salesFields = { all_sale_num: 'all_sale_num', month_sale_num: 'month_sale_num', day_sale_num: 'day_sale_num' };

/** Shows figures. Without a record they are unknown, which is not the same as sold out. */
export function showFigures(fields: Record<string, string>, figures?: ServerRecord | false): void {
  for (const [name, field] of Object.entries(fields)) $(`[name="${name}"]`).text(figures ? figure(number(figures, field)) : '-');
}

/** Shows "…" until the figures are known. */
export const awaitFigures = (): void => {
  for (const name of Object.keys({ ...stockFields, ...salesFields })) $(`[name="${name}"]`).text('…');
};

/** Says below the figures that some are missing, and offers to try again. Without `retry` the message goes away. */
export function offerRetry(retry?: () => unknown): void {
  const place = $('.figures-failure').empty();
  if (retry) failureBlock('load-more', { msg: '获取库存或销量失败' }, retry).appendTo(place);
}
