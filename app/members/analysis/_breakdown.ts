import { $, definePage, html, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { number, record, ring, rowsOf, worded } from 'kit';
import type { Point } from '../detail/_chartKinds';
import { drawCardTypes, slicesOf } from '../shared/cardTypes';
import { amount, countMembers, figureOf, kinds, listOf, rateOf } from './_kinds';

interface Breakdown {
  at: string;
  /** The pie's name. Another pie of the same name would take its place. */
  chart: string;
  /** The parameters of the query, with the `data_type`. */
  query(choices: { tab: string; dates: { start: string; end: string } }): ServerRecord;
}

/** For each place, the function that draws its rate anew. */
const rates = new Map<string, () => void>();

/** Keeps the number of all members, and draws the rates anew: the share of lost members has waited for this number. */
export function noteMembers(members: number): void {
  countMembers(members);
  for (const drawRate of rates.values()) drawRate();
}

/** Shows a figure by the kinds of members' cards: the total with its rate, a pie and a list. */
export function showBreakdown({ at, chart, query }: Breakdown): void {
  let type = '';
  record({
    service: worded('keloBrelService.service.vipCard.QueryPosVipCardTypeSaleZBService', '获取图形数据失败'),
    at,
    row: 'breakdown',
    query(choices) {
      const params = query(choices);
      type = String(params.data_type);
      return params;
    },
    loaded(reply) {
      const place = $(at);
      const rows = rowsOf(VekApi.getVal(reply, 'cardTypeZB_list', '1')).filter((row) => Object.keys(row).length);
      const kind = kinds[type]!;
      const figure = number(reply, 'sum_data');
      if (!rows.length) return void place.html('<div class="nodata">暂无数据</div>');
      place.find('.pie-figure').html(figureOf(kind, figure));
      rates.set(at, () => void place.find('.pie-rate').html(rateOf(kind, reply, figure)));
      rates.get(at)!();
      breakdown.initPic(chart, place.find('.ring-chart'), slicesOf(rows, 'card_num'), kind.isMoney ? '元' : '人');
      drawCardTypes(place.find('.card-list'), listOf(reply, rows, type));
    },
  });
}

interface Slice {
  color: string;
  name: string;
  value: number;
  percent: number;
}

export const breakdown = definePage({
  initPic(chart: string, at: JQuery, slices: Point[], unit: string) {
    const formatter = ({ color, name, value, percent }: Slice) =>
      String(html`<span style="color: ${color}">● </span>${name} : ${amount(Vek.getFloatValue(value), unit)}（${percent}%）`);
    breakdown.drawPie(chart, at, slices, {}, { tooltip: { trigger: 'item', confine: true, formatter } });
  },

  /** The list below the pie says what the colours mean. */
  drawPie(chart: string, at: JQuery, slices: Point[], look: object, more: object = {}) {
    const shares = slices.map(({ label: name, value, itemStyle }) => ({ name, value: Number(value), ...(itemStyle as object) }));
    const told = shares.map(({ name, value }) => `${name} ${value}`).join('，');
    at.html(html`<div class="chart" role="img" aria-label="${told}"></div>`);
    const [series] = ring(shares).series;
    void VekApiUI.createEchartObj(chart, at.children(), { series: [{ ...series, ...look }], ...more });
  },
});
