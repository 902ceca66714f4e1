/*
 * Fills the sales analysis of a member, section by section. `showSalesAnalysis` must come first:
 * it finds the store's years, keeps them in `years` for the other methods, draws the frame and
 * starts one request for each section. The sections don't wait for each other. Chips for the
 * period and the pattern choose what the history and the structure ask for, and a tap on a figure
 * opens the purchases for a matching year code.
 */
import { $, createRows, definePage, html, type ServerRecord, VekApi } from 'core';
import { draw, number, recordOf, rowsOf, sliceColors, text } from 'kit';
import { drawBars, drawLine, drawRing, type Point } from '../_chartKinds';
import { monthsFailed, slicesOf, yearsFailed } from '../_charts';
import { openAbout, vip_id as vipId } from '../_member';
import { chooseChip, chosenIn, fillSection, showFailure } from '../_section';
import { path, type Years, yearsOfStore } from './_years';

const periods = ['近一年', '去年', '前年'].map((name, val) => ({ name, val }));
/** The codes that the page of purchases has for the same periods. */
const recordYears: Record<string, string> = { 0: '1', 1: '3' };
/**
 * Stands in for a missing answer, so that the sections show zeros and dashes instead of gaps.
 */
const nothingBought = { bill_fsums: '0', buy_num: 0, sale_num: 0, avg_discount: '0' };

const thousands = ({ value }: { value: unknown }) => VekApi.getThousandString(value);
/**
 * Works on text that has been formatted already, so it knows just 0 and empty; 0.00 would stay.
 */
export const unlessZero = (value: string): string => (value === '0' || !value ? '-' : value);

const salesOf = (row: ServerRecord) => ({
  bill_fsums: VekApi.getThousandString(text(row, 'bill_fsums')),
  avg_discount: unlessZero(text(row, 'avg_discount')),
});

const pointOf = (row: ServerRecord): Point => ({ label: text(row, 'year'), value: number(row, 'history_sale_sum', 1) });

const inYuan = { show: true, name: '单位：元', nameTextStyle: { align: 'left' }, nameGap: 24, axisLabel: { show: false } };
const belowUnit = { top: 44 };

/**
 * The sign goes into `trend` and the number loses it: a rate of 0.256 gives 25.6 and up, -0.031
 * gives 3.1 and down, and 0 gives no trend.
 */
function growthOf(row: ServerRecord) {
  const rate = VekApi.getFloatValue(Number(text(row, 'growth_rate')) * 100, 1);
  return { growth_rate: Math.abs(rate), trend: rate > 0 ? 'up' : rate < 0 ? 'down' : '' };
}

function drawStructure(data: unknown, place: JQuery): void {
  // Largest first, so that the fifth entry below marks the limit for labels.
  const slices = slicesOf(data).sort((a, b) => Number(b.value) - Number(a.value));
  // Only the five largest slices have room for a label.
  const fifth = slices.slice(0, 5).at(-1);
  const tooltip = ({ color, name, value, percent }: ServerRecord) =>
    String(html`<i class="dot" style="background: ${color}"></i> ${name} ${value}件 ${percent}%`);
  // The fifth share becomes the smallest angle that gets a label: 7 percent is 25.2 degrees, cut
  // to 25. Rounding up could take the label from the fifth slice itself. With fewer than five
  // slices, the last one sets the limit.
  drawRing('vipSalesContainerChart', place, slices, {
    legend: { icon: 'circle' },
    tooltip: { formatter: tooltip },
    series: {
      radius: ['40%', '50%'],
      center: ['50%', '44%'],
      minAngle: 5,
      startAngle: 270,
      minShowLabelAngle: Math.trunc((number(fifth, 'share') * 360) / 100),
      label: { formatter: '{c}件,{d}%\n{b}', lineHeight: 12 },
      // A label's middle is at the end of its line. Above the ring, a shorter line would let the label's lower half touch the ring.
      labelLine: { length: 14 },
    },
  });
}

/**
 * Set by `showSalesAnalysis`. The methods that send its date or count its years can't run before
 * that.
 */
let years: Years;

/** The sales analysis, which takes the place of the usual charts. */
export const salesAnalysis = definePage({
  async showSalesAnalysis(): Promise<void> {
    const found = await yearsOfStore();
    // Hands over the whole method, so that another try starts again with the store's years.
    if (!found) return void showFailure('.analysis', '', salesAnalysis.showSalesAnalysis);
    years = found;
    draw('.analysis', 'analysis');
    // There are as many chips as the store has years: `back` 0 leaves the first, 1 adds last year.
    // The first chip must be chosen before `getHistory`, which reads its code.
    chooseChip(draw('.periods', 'period', periods.slice(0, years.back + 1)).children()[0]!);
    void salesAnalysis.getYearSales();
    void salesAnalysis.getMonthSales();
    void salesAnalysis.getHistory();
    void salesAnalysis.getContrast();
    void salesAnalysis.getRecent();
    void salesAnalysis.getStructure();
  },

  getYearSales() {
    // This year and those before it, up to five: `back` 2 gives 3, `back` 7 gives 5.
    const count = Math.min(5, years.back + 1);
    $('.years-title').text(`近${count}年消费`);
    return fillSection({
      at: '.years',
      service: `${path}/contribution/year`,
      params: { vipId, date: years.date, num: years.back },
      failed: yearsFailed,
      // Rows that come latest first are turned round, so time runs from left to right. Cutting
      // from the end then keeps the latest years.
      show: (data, place) =>
        drawBars('yearSalesChart', place, rowsOf(data).reverse().slice(-count).map(pointOf), {
          color: sliceColors.slice(0, 4),
          grid: belowUnit,
          yAxis: inYuan,
          series: { name: '年消费', barWidth: '50%', itemStyle: { borderRadius: 6 }, label: { formatter: thousands } },
        }),
    });
  },

  getMonthSales: () =>
    fillSection({
      at: '.months',
      service: `${path}/contribution/month`,
      params: { vipId },
      failed: monthsFailed,
      show: (data, place) =>
        drawLine('mothSalesChart', place, rowsOf(data).map(pointOf), {
          grid: belowUnit,
          xAxis: { axisLabel: { interval: 0, fontSize: 10 } },
          yAxis: inYuan,
          series: {
            name: '月消费',
            symbol: 'emptyCircle',
            label: {
              show: true,
              fontSize: 10,
              // Twelve values side by side would be wider than the screen, and the line would cross them. So they are turned.
              rotate: 45,
              align: 'left',
              verticalAlign: 'middle',
              textBorderColor: '#fff',
              textBorderWidth: 3,
              formatter: thousands,
            },
          },
        }),
    }),

  getHistory: () =>
    fillSection({
      at: '.history',
      service: `${path}/history`,
      params: { type: chosenIn('.periods'), vipId },
      show: (data, place) => draw(place, 'history', recordOf(data) ?? nothingBought, salesOf),
    }),

  getContrast: () =>
    fillSection({
      at: '.contrast',
      service: `${path}/contrast`,
      params: { vipId },
      show(data, place) {
        // The first row is this year and the second the same time last year. The defaults fill in
        // for either one if the answer is too short.
        const [now = nothingBought, before = nothingBought] = rowsOf(data);
        // The formatted values are spread after the raw row, which has fields of the same names.
        // Growth belongs to this year's column alone.
        const columns = [
          { ...now, ...salesOf(now), ...growthOf(now), title: '今年' },
          { ...before, ...salesOf(before), title: '去年同期' },
        ];
        draw(place, 'contrast').append(createRows($('#column').html(), columns));
      },
    }),

  getRecent: () =>
    fillSection({
      at: '.recent',
      service: `${path}/recent`,
      params: { date: years.date, vipId },
      show(data, place) {
        // Relies on the server sending the latest purchase first, as the titles are given by
        // position.
        const sales = rowsOf(data).slice(0, 2);
        if (sales.length) draw(place, 'recent', sales, (sale, at) => ({ ...salesOf(sale), title: at ? '上一次' : '最近一次' }));
        else place.html('<div class="nodata">暂无数据</div>');
      },
    }),

  getStructure: () =>
    fillSection({
      at: '.structure',
      service: `${path}/consumption`,
      params: { type: chosenIn('.query-types'), vipId, date: years.date },
      show: drawStructure,
    }),

  // The chip is chosen first because `getHistory` reads the code from it. If `chooseChip` gives a
  // falsy answer, nothing is asked.
  choosePeriod: (_: unknown, chip: HTMLElement): unknown => chooseChip(chip) && salesAnalysis.getHistory(),
  choosePattern: (_: unknown, chip: HTMLElement): unknown => chooseChip(chip) && salesAnalysis.getStructure(),

  /**
   * Opens the member's purchases. Kind "1" belongs to the history and opens its period, kind "2" opens this year. The figures of
   * the card have no kind and open all purchases.
   */
  openPurchases(kind: string | null) {
    // For kind 1 the chips 0, 1 and 2 become the years 1, 3 and 5. Kind 2 is passed on as it is,
    // and no kind becomes 0.
    const year = kind === '1' ? (recordYears[chosenIn('.periods')] ?? '5') : (kind ?? '0');
    // The time in the name gives each opening a window name of its own.
    openAbout(`ordersFrame${Date.now()}`, '购买记录', 'html/vip/infos_orders', { year });
  },
});
