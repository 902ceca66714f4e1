// How the pages of sell-through write their figures and tell a failure.
import { $, type ServerRecord, Vek, VekApiUI } from 'core';
import { number, request, sortBar, text } from 'kit';
import type { Asking } from '../../_asking';

/** A figure rounded to two decimals, or "-" when the server doesn't send it. */
export const plain = (record: ServerRecord, field: string) => (text(record, field) ? number(record, field) : '-');

/** A figure that is shown in 万 from 10000 up. */
export const compact = (record: ServerRecord, field: string) =>
  text(record, field) ? Vek.getFormatNumberString(number(record, field)) : '-';

export const drawSortBar = () => sortBar({ heads: { 销量: '1', 消化率: '2' } });

/**
 * The service, whose failure is shown as this prompt. With `toast` the server's reason is shown too, or else the text of `toast`.
 */
export const prompting =
  (service: string, prompt: string, toast?: string): Asking =>
  async (params) => {
    const result = await request(service, params);
    if (result.success) return result;
    if (toast) void VekApiUI.showToast(result.msg || toast);
    return { ...result, error: '', msg: prompt };
  };

/** The prompts ask for a tap, so a tap anywhere on them tries again, and not only one on their button. */
export function retryOnTap(at: string, retry: () => unknown): void {
  $(at).on('click', ({ target }) => {
    if ($(target).is('.nodata')) retry();
  });
}
