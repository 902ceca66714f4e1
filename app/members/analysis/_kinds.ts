import { html, type Markup, type ServerRecord, Vek } from 'core';
import { number, text } from 'kit';
import type { CardTypeList } from '../shared/cardTypes';
import { isOfOffice, period, scope } from './_scope';

interface Kind {
  /** The label before the figure. */
  figure: string;
  /** Heads of the list: the figure, its share, and the members. */
  heads: [figure: string, share: string, members: string];
  /** The figure is money; otherwise it counts members. */
  isMoney?: boolean;
  rate?: string;
  /** In percent, or "-" while the rate can't be worked out. */
  rateOf?(reply: ServerRecord, figure: number): number | string;
}

/** The share that `part` has in `whole`, in percent. It is 0 when `whole` is 0. */
const percentOf = (part: number, whole: number) => Vek.getFloatValue((part * 100) / whole);

/** The number of all members, with the store and the period that they were counted for. */
let counted = { of: '', members: 0 };
const place = () => [scope.store, ...Object.values(period())].join();

/** Keeps the number of all members, because the share of lost members is worked out from it. */
export const countMembers = (members: number): void => void (counted = { of: place(), members });

/** The figures that the analysis offers, by their `data_type`. */
export const kinds: Record<string, Kind> = {
  1: {
    figure: 'VIP回购金额：',
    heads: ['回购金额', '回购比例', '回购人数'],
    isMoney: true,
    rate: ' 回购率：',
    rateOf: (reply, figure) => percentOf(figure, number(reply, 'vip_billsum_fsums')),
  },
  2: { figure: '升级人数：', heads: ['升级人数', '升级比例', '升级人员'] },
  3: {
    figure: 'VIP流失人数：',
    heads: ['流失人数', '流失比例', '流失人员'],
    rate: ' 流失率：',
    rateOf: (_, figure) => (counted.of === place() ? percentOf(Vek.getFloatValue(figure, 0), counted.members) : '-'),
  },
  4: {
    figure: 'VIP消费金额：',
    heads: ['消费金额', '消费比例', '消费人数'],
    isMoney: true,
    rate: ' 消费占比：',
    rateOf: (reply, figure) => percentOf(figure, number(reply, 'billsum_fsums')),
  },
  5: { figure: 'VIP新开卡人数：', heads: ['新增人数', '新增比例', '新增人员'] },
  6: { figure: 'VIP激活人数：', heads: ['激活人数', '激活比例', '激活人员'] },
  7: {
    figure: '回店消费金额：',
    heads: ['消费金额', '消费比例', '消费人数'],
    isMoney: true,
    rate: '回店消费率：',
    rateOf: (reply) => percentOf(number(reply, 'sum_people_num'), number(reply, 'vip_birthday_num')),
  },
};

/** For example "1.23万元", with the number standing out. */
export function amount(value: number, unit = '元'): Markup {
  const isLarge = value >= 10_000;
  return html`<b>${isLarge ? Vek.getFloatValue(value / 10_000) : value}</b>${isLarge && '万'}${unit}`;
}

const named = (name: string, figure: Markup): Markup =>
  html`<div class="figure-name">${name}</div><div class="figure">${figure}</div>`;

export const figureOf = ({ figure, isMoney }: Kind, value: number): Markup =>
  named(figure, isMoney ? amount(value) : html`<b>${value}</b>人`);

export const rateOf = (kind: Kind, reply: ServerRecord, figure: number): Markup =>
  kind.rate ? named(kind.rate, html`<b>${kind.rateOf!(reply, figure)}</b>%`) : html``;

/** The list of card types. Head office can't open the members, so its list has no column that only leads to them. */
export function listOf(reply: ServerRecord, rows: ServerRecord[], data_type: string): CardTypeList {
  const { heads, isMoney } = kinds[data_type]!;
  const membersOf = (row: ServerRecord) =>
    isMoney ? text(row, 'people_num') : html`<i class="icon-users" aria-label="${heads[2]}"></i>`;
  const hasMembers = isMoney || !isOfOffice;
  return {
    heads: hasMembers ? heads : heads.slice(0, 2),
    rows: rows.map((row) => ({ ...row, data_type })),
    total: {
      data_type,
      viptype_id: '',
      card_num: number(reply, 'sum_data', data_type === '3' ? 0 : 2),
      card_zb: '100',
      people_num: text(reply, 'sum_people_num'),
    },
    cells: (row) => [
      isMoney ? amount(number(row, 'card_num')) : text(row, 'card_num'),
      `${text(row, 'card_zb')}%`,
      ...(hasMembers ? [membersOf(row)] : []),
    ],
    opens: !isOfOffice,
  };
}
