// The orders of a day. Pages import `_sales.css`.
import { $, definePage, getTemplateHtml, type ServerRecord, Vek, VekApiUI } from 'core';
import { money, number, rowsOf, text } from 'kit';
import markup from './_orders.html';
import { listOfPeriod } from './_period';

interface Orders extends Pick<Parameters<typeof listOfPeriod>[0], 'service' | 'query'> {
  title?: string;
  /** The field with the goods of an order. */
  goods: string;
  /** The number of decimals in quantities and amounts. */
  decimals?: number;
}

/**
 * The markup goes in first, because the title and the list are placed inside it. The list loads
 * anew whenever the page's period changes.
 */
export function showOrders({ title = '', goods, decimals = 0, ...asked }: Orders): void {
  $(document.body).append(markup);
  $('.orders-title').text(title);
  listOfPeriod({
    ...asked,
    at: '.orders',
    row: 'order_tmpl',
    // The time is cut out by position: "2024-03-01 14:05:09" gives "14:05". A share of "50" or
    // "50%" becomes "50%", and an empty one "0%". The goods are drawn with a template of their
    // own, nested in the order's row.
    fields: (order) => ({
      time: text(order, 'order_setdate').slice(11, 16),
      pieces: number(order, 'BILLSUB_NUMS', decimals),
      amount: money(number(order, 'BILLSUB_SSUM', decimals)),
      share: `${text(order, 'SALE_PERCENT').replace(/%$/, '') || 0}%`,
      goods: getTemplateHtml(VekApiUI.getTemplateByID('style_tmplone'), rowsOf(Vek.getVal(order, goods, '1'))),
    }),
  });
}

definePage({
  // Runs with the record of the tapped order.
  toOrder(order: ServerRecord) {
    const order_id = text(order, 'order_id');
    VekApiUI.openWindow('base', 'order_detail', { title: '零售单详情', content: 'html/order/retail/detail', order_id });
  },
});
