/*
 * Draws the store's target for each month of one year and opens a month when its row is tapped.
 * The arrows, the year chooser, a pull and the refresh event all end in setDays, which first
 * stores the year in the module's `year`, then empties the list and has readYear fetch that year.
 * The server's rows are put in the order in which the months start in the books.
 */
import { $, Brel, Dates, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, failureBlock, latest, nextYear, number, onPull, request, rowsOf, worded } from 'kit';
import { depot_id } from '../../_store';

const service = worded('keloBrelService.service.depotIndicator.QueryDepotIndicatorByYearMonthService', '获取数据失败');
let year = new Date().getFullYear();

/** The targets of the year's months, and the day on which each month starts in the brand's books. */
const readYear = latest(async () => {
  // Takes `year` at the moment of the call, so setDays must set it first. Without a range the
  // service isn't asked at all, and the result is a failure with an empty message.
  const range = await Brel.date.getYearRange(year);
  const result = range
    ? await request(service, { year_num: year, depot_id, is_fiscal: range.is_fiscal })
    : { success: false, msg: '', data: undefined };
  return { result, starts: new Map(range?.monthes?.map(({ month_num, start }) => [Number(month_num), start])) };
});

/** A number is in ten-thousands already, a text in yuan unless it says "万". */
function inTenThousands(sum: unknown): string {
  // The text '310000' is divided and gives 31万; the text '31万' and the number 31 both go through
  // parseFloat and give 31万 too. Null becomes NaN there and ends as 0万.
  const isYuan = typeof sum === 'string' && !sum.includes('万');
  return `${Vek.getFloatValue(isYuan ? Vek.getFloatValue(sum) / 10000 : parseFloat(String(sum)) || 0)}万`;
}

/** The store's targets of a year, month by month. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // target_setting sends this event after a successful save.
    VekApiUI.addEventCallback('refreshDateTarget', () => page.setDays(year));
    onPull(() => page.setDays(year));
    void page.setDays(year);
  },

  async setDays(shown: number) {
    year = shown;
    $('.calendar-head > b').text(`${year}年`);
    const place = $('.months').empty().addClass('loading');
    const answer = await readYear();
    // Leaves before the loading mark is removed, so a call without an answer draws nothing.
    if (!answer) return;
    const { result, starts } = answer;
    place.removeClass('loading');
    if (!result.success) return void place.append(failureBlock('nodata failed', result, () => page.setDays(year)));
    const order = (row: ServerRecord) => starts.get(number(row, 'MONTH')) ?? '';
    // Start days are compared as text. A month without a known start has '' and comes first, and
    // equal starts fall back to the month's number, so with no starts at all the order is 1 to 12.
    const rows = rowsOf(result.data).sort((a, b) => order(a).localeCompare(order(b)) || number(a, 'MONTH') - number(b, 'MONTH'));
    // The single M gives '2025-3' without a zero, as the comparison below builds it; 'MM' would
    // miss January to September.
    const thisMonth = Dates.format(new Date(), 'yyyy-M');
    draw(place, 'month', rows, (row) => ({
      label: `${number(row, 'MONTH')}月`,
      sum: inTenThousands(Vek.getVal(row, 'PLAN_SUMS', '1') ?? Vek.getVal(row, 'plan_sums', true)),
    }))
      .children()
      .each((at, cell) => void $(cell).toggleClass('current', `${year}-${number(rows[at], 'MONTH')}` === thisMonth));
    if (!rows.length) place.append('<div class="nodata">暂无数据</div>');
  },

  preMonth: () => page.setDays(year - 1),
  nexMonth: () => page.setDays(year + 1),

  async chooseYear() {
    const choice = await VekApiUI.showDateChoose({ type: 'year', endyear: nextYear(), date: `${year}-01-01` });
    const date = Dates.getDate(choice?.date);
    if (date) await page.setDays(date.getFullYear());
  },

  onclickitem(row: ServerRecord) {
    const month = { title: '指标查询', content: 'html/target/month', year, month: number(row, 'MONTH') };
    VekApiUI.openWindow('base', 'target_month', month);
  },
});
