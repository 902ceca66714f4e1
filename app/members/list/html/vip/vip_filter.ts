import { Dates, Lang } from 'core';
import { filterPanel, FilterParts, type FilterGroup, type FilterValue } from 'kit';

const { params } = device.page;
const { amounts, cardTypes, lastDays, ownPeriod, period, yesNo } = FilterParts;

const isHidden = (group: string) => String(params[`hide_${group}`]) === '1';
const range = (code: string, name: string, items: FilterGroup['items']): FilterGroup => ({ code, name, type: 'range', items });
const sums = { ...amounts, 自定义: { value: '-1', valueType: 'number' } as const };
const periods = { 本日: period('1'), 本周: period('2'), 本月: period('3'), 本年: period('5'), 自定义: ownPeriod };
/** Of a birthday the year doesn't count. */
const anyYear = (days: string) => days.replace(/\d{4}-/g, '');
const nextDays = (count: number) =>
  [0, count - 1].map((days) => Dates.format(Dates.addDays(new Date(), days), 'yyyy-MM-dd')).join();

/** Whoever bought something in a period ("1"), or did not ("0"). */
const buying = (isNotBuy: '0' | '1', value: FilterValue): FilterValue => ({ ...value, ex_attr: { isNotBuy } });

/** Asks which members the member tab and the archive show. */
export const page = filterPanel(() => [
  !isHidden('card_type_id') && (() => cardTypes('vip_type_ids', params.depot_filters)),
  !isHidden('active') &&
    range('lastconsume', '活跃度', {
      本月内有消费: buying('1', { value: period('3') }),
      三个月内有消费: buying('1', { value: lastDays(90) }),
      半年内有消费: buying('1', { value: lastDays(180) }),
      一年内有消费: buying('1', { value: lastDays(365) }),
      三个月内无消费: buying('0', { value: lastDays(90) }),
      半年内无消费: buying('0', { value: lastDays(180) }),
      一年内无消费: buying('0', { value: lastDays(365) }),
      自定义时间段: ownPeriod,
    }),
  !isHidden('birth') &&
    range('birthday', '生日', {
      今日生日: anyYear(period('1')),
      近30天生日: anyYear(nextDays(30)),
      本月生日: anyYear(period('3')),
      自定义: { value: '-1', valueType: 'date_day' },
    }),
  !isHidden('age') &&
    range('age', '年龄', {
      '20岁以下': '0,20',
      '20-30': '20,30',
      '30-40': '30,40',
      '40-50': '40,50',
      '50以上': '50,200',
    }),
  range('sellsum', '累计金额', sums),
  !isHidden('buy_sums') && range('buy_sums', '滚动年消费', sums),
  !isHidden('score') && range('score', `可用${Lang.get('JI_FEN')}`, sums),
  { code: 'have_coupon', name: '是否有券', items: yesNo },
  { code: 'binding_wechart', name: '绑定微信', items: { 已绑: '1', 未绑: '0' } },
  { code: 'sex', name: '性别', items: { 女: '2', 男: '1', 保密: '0' } },
  { code: 'vip_state', name: '是否有效', items: { 有效: '1', 失效: '0' } },
  !isHidden('activation_date') && range('activation_date', '生效日期', periods),
  !isHidden('vip_lose_date') && range('vip_lose_date', '失效日期', periods),
]);
