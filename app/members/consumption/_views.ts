import { type ServerRecord, Vek, VekApi } from 'core';
import { number, recordOf, rowsOf, text } from 'kit';
import type { CardTypeList } from '../shared/cardTypes';
import { comparison, type Figure, percent, rounded, scaled } from './_figures';

interface View {
  summary: string;
  cardTypes: string;
  figures: Figure[];
  /** The heads of the list of card types. */
  heads: string[];
  /** The title of the list of members. */
  members: string;
}

const ofPurchases = (what: string, share: string): Figure[] => [
  [`${what}会员`, 'people_count', scaled],
  [`${what}金额`, 'return_data', scaled],
  [share, 'data_zb', percent],
  ['较全国均值', 'compare_rate', comparison],
];

/** The views of the page, by `query_type`: members who bought, who bought again, and who are lost. */
export const views: Record<string, View> = {
  1: {
    summary: 'QueryVipSaleService',
    cardTypes: 'QueryVipSaleCardTypeService',
    figures: ofPurchases('消费', '消费占比'),
    heads: ['消费金额', '消费比例', '消费人数'],
    members: '消费会员',
  },
  2: {
    summary: 'QueryVipRebuyService',
    cardTypes: 'QueryVipRebuyCardTypeService',
    figures: ofPurchases('复购', '复购贡献'),
    heads: ['复购金额', '复购比例', '复购会员'],
    members: '复购会员',
  },
  3: {
    summary: 'QueryVipLossService',
    cardTypes: 'QueryVipLossCardTypeService',
    figures: [
      ['流失会员', 'loss_vip', rounded],
      ['流失率', 'loss_rate', percent],
      ['较全国均值', 'compare_rate', comparison],
    ],
    heads: ['流失比例', '流失会员'],
    members: '流失会员',
  },
};

/** Makes one record of both replies. If the second reply lacks a total, the first may have it. */
export function join(summary: unknown, cardTypes: unknown): ServerRecord {
  const totals = ['cardTypeList', 'data_sum', 'people_sum', 'zb_sum'].flatMap((name) => {
    const value = VekApi.getVal(recordOf(cardTypes), name, '1');
    return value === undefined ? [] : [[name, value]];
  });
  return { ...recordOf(summary), ...Object.fromEntries(totals) };
}

const orDash = (value: number, write: (value: number) => string | number) => (value === 0 ? '-' : String(write(value)));
const shareOf = (value: number) => orDash(value, () => `${Vek.getFloatValue(value, 1)}%`);
const amountOf = (value: number) => orDash(value, Vek.getFormatNumberString);

/** The list of card types for a joined reply. */
export function listOf(view: string, reply: ServerRecord): CardTypeList {
  const rows = rowsOf(VekApi.getVal(reply, 'cardTypeList', '1')).map((row) => ({
    ...row,
    query_type: view,
    people: amountOf(number(row, 'people_count')),
  }));
  return {
    heads: views[view]!.heads,
    rows,
    total: {
      query_type: view,
      viptype_data: text(reply, 'data_sum'),
      card_zb: text(reply, 'zb_sum'),
      people: orDash(number(reply, 'people_sum'), String),
    },
    cells(row) {
      const [amount, share] = [amountOf(number(row, 'viptype_data')), shareOf(number(row, 'card_zb'))];
      return view === '3' ? [share, amount] : [amount, share, text(row, 'people')];
    },
    opens: true,
  };
}
