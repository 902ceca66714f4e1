/*
 * Shows how one style colour sells, in three blocks that load independently: its figures, a sales
 * curve and the shares of the stores. Each block has its own request and its own retry, so one
 * failure doesn't hold up the others. All of them send `keys`, whose style colour, brand and
 * stores come from the opener. Only the period can be changed here, and that asks for all the
 * blocks again.
 */
import { definePage, doPhotoBrowser, getParameter, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { list, money, number, record, text } from 'kit';
import { ownStore } from '../../_asking';
import { chart } from '../../_chart';
import { choosePeriod, periodKeys, startPeriod } from './_period';
import { givenScope, scopeKeys } from './_scope';
import { plain, prompting, retryOnTap } from './_showing';

/**
 * The first text stands in the block that failed. The second is the toast for a failure to which
 * the server gives no reason.
 */
const service = (name: string) => prompting(name, '获取数据失败，点击重新获取', '查询款式数据失败');

/**
 * `filter_type` comes after the scope's keys in order to replace theirs. Only "1" to "4" pass; an
 * empty value or "5" becomes "1".
 */
const keys = () => ({
  ...scopeKeys(givenScope()),
  filter_type: /^[1-4]$/.test(getParameter('filter_type')) ? getParameter('filter_type') : '1',
  ...periodKeys('date_type'),
  brand_id: getParameter('brand_id'),
  stycolver_id: getParameter('stycolver_id'),
});

/**
 * The style's version. Where the server doesn't name it, it is the part of the id after style and colour. The plain version, "0",
 * isn't shown.
 */
function versionOf(goods: ServerRecord): string {
  // With style "A12", colour "03" and id "A12032", removing "A1203" leaves version "2". If style
  // or colour is missing the result is empty, and an id that doesn't contain the pair comes back
  // whole.
  const [style, color] = [text(goods, 'style_id'), text(goods, 'color_id')];
  return text(goods, 'stylever_id') || (style && color && text(goods, 'stycolver_id').replace(style + color, ''));
}

const hidden = { show: false };

/**
 * The axes have no labels, so a day's `nums` is read from the tooltip, which opens for the whole
 * axis position. `boundaryGap: false` lets the curve run from edge to edge, and `interval: 0`
 * draws a dividing line for every day.
 */
const salesCurve = (days: ServerRecord[]) => ({
  grid: { top: 24, right: 20, bottom: 20, left: 20 },
  tooltip: { trigger: 'axis' },
  xAxis: {
    type: 'category',
    boundaryGap: false,
    data: days.map((day) => text(day, 'nums')),
    axisLabel: hidden,
    axisTick: hidden,
    axisLine: hidden,
    splitLine: { show: true, interval: 0 },
  },
  yAxis: { type: 'value', axisLabel: hidden, axisLine: hidden, splitLine: { show: true } },
  series: [
    {
      name: '15天销售曲线图',
      type: 'line',
      smooth: true,
      smoothMonotone: 'x',
      symbol: 'circle',
      areaStyle: { opacity: 0.15 },
      data: days.map((day) => number(day, 'bill_fsums')),
      markLine: {
        z: 10,
        symbol: 'none',
        data: [{ type: 'average', name: '平均值' }],
        // The label has a background, because the curve may run right through it.
        label: {
          position: 'middle',
          backgroundColor: '#fff',
          padding: [2, 4],
          // The chart works out the average itself from the series' data; this only shortens it
          // for the label.
          formatter: ({ value }: { value: number }) => `平均值 ${Vek.getFormatNumberString(value)}`,
        },
      },
    },
  ],
});

/** How one style colour sells: its figures, its last fifteen days, and the stores' shares. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    startPeriod();
    retryOnTap('.infos', page.getStyleInfos);
    retryOnTap('.curve', page.getStyleSaleTrand);
    retryOnTap('.list', page.getStyleDepotSale);
    page.refresh();
  },

  // The requests aren't awaited, so the blocks fill in whatever order the answers arrive.
  refresh() {
    page.getStyleInfos();
    page.getStyleSaleTrand();
    page.getStyleDepotSale();
  },

  getStyleInfos() {
    record({
      service: service('com.kelo.service.digest.QueryStycolverDigestService'),
      query: keys(),
      at: '.infos',
      // The price is passed to `money` as the server's text, while the other figures go through
      // `plain` and show "-" when they are missing.
      fields: (goods) => ({
        version: versionOf(goods),
        price: money(text(goods, 'stycolver_jprice')),
        average: plain(goods, 'avg_fsums'),
        share: plain(goods, 'sale_zb'),
      }),
    });
  },

  getStyleSaleTrand() {
    chart({
      name: 'styleSaleTrendChart',
      at: '.curve',
      service: service('com.kelo.service.digest.QueryStycolverSale_15DayService'),
      query: keys(),
      option: salesCurve,
    });
  },

  getStyleDepotSale() {
    list({
      service: service('com.kelo.app.service.digest.QueryMyDepotDigestService'),
      query: { ...keys(), depot_id: ownStore() },
      // A share below zero is still written as it is, but its width stops at 0: -5 is shown as -5
      // with width 0, and 30 has width 30.
      fields: (store) => ({ share: plain(store, 'sale_zb'), width: Math.max(0, number(store, 'sale_zb')) }),
      empty: '暂无数据，点击重新获取',
    });
  },

  async onRightBtnClick() {
    if (await choosePeriod()) page.refresh();
  },

  onPhotoClick(goods: ServerRecord) {
    // A style colour without a picture has nothing to open, so the tap does nothing.
    const path = text(goods, 'stycolver_img');
    if (path) doPhotoBrowser({ images: [VekApi.getImage(path)], showList: false, tapClose: false });
  },
});
