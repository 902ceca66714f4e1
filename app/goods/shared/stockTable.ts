import { $, getTemplateHtml, isStoreUser, registry, VekApiUI } from 'core';
import { offerMarking } from '../../stock/shared/marking';
import type { SalesPeriod } from './salesPeriod';
import markup from './stockTable.html';

const partOf = (name: string) => $('<div>').html(markup).children(`[part="${name}"]`).html();

/**
 * Draws the stock by size into the `stocks` of a goods row, unless it is there already; `stockTable.css` is its look. Taps on the
 * figures of the city and the warehouse show more, and so does one on the store's own where the page has `onAreaStock`.
 */
export async function showStock(row: HTMLElement | JQuery, stycolver_id: string, period: SalesPeriod = {}): Promise<void> {
  const table = {
    el: row,
    stycolver_id,
    // trusted: the head is our own template, filled with a term
    h_html: String(getTemplateHtml(partOf('head'), {})),
    tmpl: partOf('size'),
    sumtmpl: partOf('total'),
    ...(period.begDate && { query_type: '1', beg_date: period.begDate, end_date: period.endDate }),
  };
  await VekApiUI.getStockHtml(table, null, () => {
    // Head office has no open bill to add to.
    if (!isStoreUser()) $(row).find('.stock-add').replaceWith('<span></span>');
    if (registry.onAreaStock) $(row).find('.own-stock:not(:empty)').attr('tap', 'onAreaStock');
    offerMarking($(row).find('.stocks'), stycolver_id);
  });
}
