/*
 * Lists bills page by page, draws the goods of each bill into its card, and opens the style of a
 * tapped line. The cards must be in the page before their lines can be drawn, so this happens once
 * the list has loaded.
 */
import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { dayOf, draw, list, money, number, rowsOf, text } from 'kit';
import { queryOfPage, withTimes } from '../../_scope';

const vip_id = text(device.page.params, 'vip_id');

/** The bills with which members of a task bought again. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: 'MiraBrelService.Task.QueryRebuyBillService',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize, ...withTimes(queryOfPage()) }),
      fields: (bill) => ({
        sale_sum: money(number(bill, 'sale_sum')),
        bill_create_date: dayOf(text(bill, 'bill_create_date')),
      }),
      // Only cards whose place for lines is still empty are filled, so bills from earlier pages
      // aren't drawn again when the next page arrives.
      loaded: ({ list: bills }) =>
        $(bills)
          .find('.lines:empty')
          .each((_, place) => page.drawLines(place)),
    });
  },

  drawLines(place: HTMLElement): void {
    const bill: ServerRecord = $(place).closest('.card').data('record');
    // Each line carries its bill along, because openStyle needs the department and its user, which
    // it reads from the bill.
    const lines = rowsOf(Vek.getVal(bill, 'chlist', '1')).map((line) => ({ ...line, bill }));
    draw(place, 'line', lines, (line) => ({
      billsub_nums: number(line, 'billsub_nums'),
      discount: number(line, 'discount'),
      j_price: money(number(line, 'j_price')),
      billsub_sprice: money(number(line, 'billsub_sprice')),
    }));
  },

  openStyle({ bill, ...line }: ServerRecord) {
    const [style_id, color_id, stylever_id] = ['style_id', 'color_id', 'stylever_id'].map((name) => text(line, name));
    // A line without a style has nothing to open. Otherwise the three ids are joined without a
    // separator: "12", "03" and "1" give "12031".
    if (!style_id) return;
    VekApiUI.openWindow('base', `styleDetailWin_${style_id}`, {
      title: '货品展示',
      content: 'html/style/style',
      clothing_id: text(line, 'clothing_id'),
      style_id,
      color_id,
      stylever_id,
      stycolver_id: `${style_id}${color_id}${stylever_id}`,
      depot_id: text(bill, 'department_id'),
      department_user_id: text(bill, 'department_user_id'),
      vip_id,
    });
  },
});
