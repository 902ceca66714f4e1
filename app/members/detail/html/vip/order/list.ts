/*
 * Shows a member's bills for a period, fifteen to a page, with the sums for the whole period above
 * them. `period` is shared state: the list's query reads it at each load, and `choosePeriod`
 * replaces it, clears the old sums and reloads. `bills` is set in `ready`, which must therefore
 * run before a period is chosen. A tap on a line of a bill opens the style behind it.
 */
import { $, Dates, definePage, getTemplateHtml, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, money, number, rowsOf, text, today } from 'kit';
import { dayOf } from '../../../_figures';
import { openAbout, vip_id } from '../../../_member';

const { begDate, endDate } = device.page.params;

const monthOf = (back: number) => Dates.getCurMonthRange(Dates.addMonths(new Date(), -back));
/**
 * Both dates must be given, or the period falls back to twelve whole months. In May 2024 that is
 * 2023-06-01 to 2024-05-31.
 */
let period = begDate && endDate ? { start: begDate, end: endDate } : { start: monthOf(11).start, end: monthOf(0).end };
let bills: List<ServerRecord>;

const linesOf = (bill: ServerRecord) => rowsOf(VekApi.getVal(bill, 'chlist', '1'));

const shownLine = (line: ServerRecord) => ({
  ...line,
  billsub_nums: number(line, 'billsub_nums'),
  discount: number(line, 'discount'),
  j_price: money(text(line, 'j_price')),
  billsub_sprice: money(text(line, 'billsub_sprice')),
});

/** What a member bought in a period, bill by bill. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.showPeriod();
    bills = list({
      service: 'MiraBrelService.Vip.QueryVipBuyRecordService',
      pageSize: 15,
      // The times make the last day count in full. An empty date stays empty instead of becoming a
      // time without a day.
      query: ({ page: pageIndex, size: pageSize }) => ({
        pageIndex,
        pageSize,
        vip_id,
        beg_date: period.start && `${period.start} 00:00:00`,
        end_date: period.end && `${period.end} 23:59:59`,
      }),
      rows: ({ data }) => VekApi.getVal(data?.data, 'billList', '1'),
      fields: (bill) => ({
        sale_sum: money(text(bill, 'sale_sum')),
        bill_create_date: dayOf(bill, 'bill_create_date'),
        lines: getTemplateHtml($('#line').html(), linesOf(bill).map(shownLine)),
      }),
      loaded({ page: loaded, result }) {
        // The sums cover all bills, so the first page is enough to show them, and later pages
        // leave them as they are.
        if (loaded > 1) return;
        $('.count').text(number(result.data?.data, 'all_bill_sum'));
        $('.amount').text(money(number(result.data?.data, 'all_sale_sum')));
      },
    });
  },

  /** Takes the sums away, because they must not stand below the dates of another period. */
  showPeriod() {
    $('.period').text(`${period.start} ~ ${period.end}`);
    $('.count, .amount').text('-');
  },

  async choosePeriod() {
    const enddate = today();
    const chosen = await VekApiUI.showDateChoose({ range: '1', range_start: period.start, range_end: period.end, enddate });
    // Closing the chooser keeps the period, the sums and the list.
    if (!chosen) return;
    period = { start: chosen.start ?? '', end: chosen.end ?? '' };
    page.showPeriod();
    bills.reload();
  },

  openStyle(bill: ServerRecord, row: HTMLElement) {
    // The row's position among its siblings picks the line, so the template must draw the lines in
    // the order of `linesOf`, with nothing else before them.
    const line = linesOf(bill)[$(row).index()];
    const style_id = text(line, 'style_id');
    if (!style_id) return;
    openAbout(`styleDetailWin_${style_id}`, '货品展示', 'html/style/style', {
      style_id,
      color_id: text(line, 'color_id'),
      stylever_id: text(line, 'stylever_id'),
      depot_id: text(bill, 'department_id'),
      department_user_id: text(bill, 'department_user_id'),
    });
  },
});
