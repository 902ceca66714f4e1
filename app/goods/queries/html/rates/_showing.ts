// How the pages of sell-through write their figures and tell a failure.
import { $, type ServerRecord, Vek, VekApiUI } from 'core';
import { number, request, sortBar, text } from 'kit';
import type { Asking } from '../../_asking';

/** Rounded to two decimals; what the server doesn't say is "-". */
export const plain = (record: ServerRecord, field: string) => (text(record, field) ? number(record, field) : '-');

/** From 10000 up in 万. */
export const compact = (record: ServerRecord, field: string) =>
  text(record, field) ? Vek.getFormatNumberString(number(record, field)) : '-';

export const drawSortBar = () => sortBar({ heads: { 销量: '1', 消化率: '2' } });

/** The service, whose failure is shown as this prompt. With `toast` the server's reason is told too, or else that text. */
export const prompting =
  (service: string, prompt: string, toast?: string): Asking =>
  async (params) => {
    const result = await request(service, params);
    if (result.success) return result;
    if (toast) void VekApiUI.showToast(result.msg || toast);
    return { ...result, error: '', msg: prompt };
  };

/** The prompts ask for a tap, so all of one takes it and not only its button. */
export function retryOnTap(at: string, retry: () => unknown): void {
  $(at).on('click', ({ target }) => {
    if ($(target).is('.nodata')) retry();
  });
}
