/*
 * Fills the chart sections of a member's page, each through `fillSection` with a request of its
 * own. The ring takes two requests in turn: the first finds the brands, and choosing one of them
 * asks for what was bought of it. That second request reads the brand from `brandId` and the kind
 * of split from the checked chip, so both must be set before it is sent.
 */
import { $, definePage, getCommonNumber, type ServerRecord } from 'core';
import { draw, number, recordOf, rowsOf, text } from 'kit';
import { drawBars, drawLine, drawRadar, drawRing, lastYears, type Point, yearColumns } from './_chartKinds';
import { vip_id } from './_member';
import { chooseChip, chosenIn, fillSection } from './_section';

export const yearsFailed = '查询会员年消费信息失败';
export const monthsFailed = '查询会员月消费消费信息失败';

/**
 * Kept between requests, so that another query type still asks about the same brand.
 */
let brandId = '';

/** How much a member buys, when, and what. */
export const memberCharts = definePage({
  drawAnalysis() {
    draw('.analysis', 'analysis');
    // The sections must be drawn before this, since `fillSection` looks up its place at once.
    // Nothing is awaited, so one slow section doesn't hold up the others.
    void memberCharts.getVipYearSale();
    void memberCharts.getVipMonthSale();
    void memberCharts.getVipRFIM();
    void memberCharts.queryVipConsumptionBrand();
  },

  getVipYearSale: () =>
    fillSection({
      at: '.years',
      service: 'keloBrelService.contribution.MamberContributionYearService',
      params: { vip_id, ...lastYears() },
      failed: yearsFailed,
      show(data, place) {
        const years = rowsOf(data).map((row) => ({ year: number(row, 'year'), value: number(row, 'history_sale_sum') }));
        drawBars('yearSalesChart', place, yearColumns(years, '年'), { series: { name: '年消费' } });
      },
    }),

  getVipMonthSale: (): Promise<void> =>
    fillSection({
      at: '.months',
      service: 'keloBrelService.service.vip.QueryVipNearly12MonthFsumsService',
      params: { vip_id },
      failed: monthsFailed,
      show(data, place) {
        const months = rowsOf(data).map((row) => ({ label: text(row, 'year'), value: number(row, 'history_sale_sum') }));
        memberCharts.initMonthSaleChart(place, months);
      },
    }),

  initMonthSaleChart(place: JQuery, months: Point[]) {
    // `drawLine` has no empty state of its own, unlike `drawRing`.
    if (months.length) drawLine('mothSalesChart', place, months, { series: { name: '月消费' } });
    else place.html('<div class="nodata">暂无数据</div>');
  },

  getVipRFIM: () =>
    fillSection({
      at: '.rfim',
      service: 'keloBrelService.service.vip.VipRfimService',
      params: { vip_id },
      failed: '查询会员RFIM值失败',
      show(data, place) {
        // A score of 0 becomes '', so the chart's spoken name has just the letter, while
        // `drawRadar` still puts the point at 0.
        const scoreOf = (label: string): Point => ({ label, value: number(recordOf(data), `vip_${label.toLowerCase()}`) || '' });
        // The order of the letters is the order of the axes. They reach to 5, or to the highest
        // score if that is more.
        drawRadar('RFIMRChart', place, ['F', 'R', 'M', 'I'].map(scoreOf), 5);
      },
    }),

  queryVipConsumptionBrand: (): Promise<void> =>
    fillSection({
      at: '.structure',
      service: 'keloBrelService.service.vip.QueryVipConsumptionBrandService',
      params: { vipId: vip_id },
      show(data, place) {
        const brands = rowsOf(data);
        // The ring's place then says that there is no data, and the query types stay as they are.
        if (!brands.length) return memberCharts.setVipSalesConChart([], place);
        $('.query-types').removeClass('dn');
        // With a single brand there is nothing to choose, and null takes the `tap` attribute away.
        $('.brand').attr('tap', brands.length > 1 ? 'toggleBrands' : null);
        // The chips stand in the order of `brands`, so the first chip belongs to the first brand.
        memberCharts.chooseBrand(brands[0]!, draw('.brands', 'brand', brands).children()[0]!);
      },
    }),

  toggleBrands: () => void $('.brand, .brands').toggleClass('open'),

  chooseBrand(brand: ServerRecord, chip: HTMLElement) {
    chooseChip(chip);
    brandId = text(brand, 'brand_id');
    // `.brands` joins only after the text is set; otherwise the name would replace the chips.
    $('.brand').text(text(brand, 'brand_name')).add('.brands').removeClass('open');
    void memberCharts.queryVipConsumption();
  },

  onTopItemClick(_: unknown, chip: HTMLElement) {
    // The chip must be checked first, because the request reads its `val`.
    chooseChip(chip);
    void memberCharts.queryVipConsumption();
  },

  // Shares its place with the request for the brands. If the user chooses quickly, `fillSection`
  // drops the answers to earlier choices.
  queryVipConsumption: (): Promise<void> =>
    fillSection({
      at: '.structure',
      service: 'keloBrelService.service.vip.QueryVipConsumptionService',
      params: { vipId: vip_id, brandId, queryType: chosenIn('.query-types') },
      show: (data, place) => memberCharts.setVipSalesConChart(slicesOf(data), place),
    }),

  setVipSalesConChart(slices: Point[], place: JQuery) {
    // `share` reaches the label because `dataOf` keeps a point's further fields.
    const formatter = ({ data }: { data: Point }) => `${data.value}件,${getCommonNumber(data.share, '%', 1)}`;
    drawRing('vipSalesContainerChart', place, slices, {
      series: { radius: [55, 75], center: ['50%', '38%'], silent: true, label: { formatter }, labelLine: { length: 8 } },
    });
  },
});

export const slicesOf = (data: unknown): Point[] =>
  rowsOf(data).map((row) => ({ label: text(row, 'name'), value: number(row, 'subNums'), share: text(row, 'proportion') }));
