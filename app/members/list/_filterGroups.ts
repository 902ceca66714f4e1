import { Lang } from 'core';
import { FilterParts, type FilterGroup, type FilterValue } from 'kit';

const { amounts, anyYear, cardTypes, lastDays, nextDays, ownPeriod, period, yesNo } = FilterParts;
const { params } = device.page;

/** Whether the opener of the panel wants this group. */
export const isShown = (group: string): boolean => String(params[`hide_${group}`]) !== '1';

export const range = (code: string, name: string, items: FilterGroup['items']): FilterGroup => ({
  code,
  name,
  type: 'range',
  items,
});

export const levels = (code: string) => isShown('card_type_id') && (() => cardTypes(code, params.depot_filters));

export const sums = (code: string, name: string): FilterGroup =>
  range(code, name, { ...amounts, 自定义: { value: '-1', valueType: 'number' } });

export const points = (code: string) => isShown('score') && sums(code, `可用${Lang.get('JI_FEN')}`);

export const birthdays = (code: string) =>
  isShown('birth') &&
  range(code, '生日', {
    本月生日: anyYear(period('3')),
    近30天生日: anyYear(nextDays(30)),
    今日生日: anyYear(period('1')),
    自定义时间段: { value: '-1', valueType: 'date_day' },
  });

/** The periods in which members have bought something. Each comes with `ex_attr`, further fields of the answer. */
export const buyingPeriods = (ex_attr?: FilterValue['ex_attr']): Record<string, FilterValue> => ({
  本月内有消费: { value: period('3'), ex_attr },
  三个月内有消费: { value: lastDays(90), ex_attr },
  半年内有消费: { value: lastDays(180), ex_attr },
  一年内有消费: { value: lastDays(365), ex_attr },
});

const idleFor = (days: number) => ({ value: lastDays(days), ex_attr: { isNotBuy: '0' } });

/** Filters members by the period in which they have bought something, or nothing. */
export const activity = () =>
  isShown('active') &&
  range('lastconsume', '活跃度', {
    // Against its name, `isNotBuy` is "1" for members who have bought something.
    ...buyingPeriods({ isNotBuy: '1' }),
    三个月内无消费: idleFor(90),
    半年内无消费: idleFor(180),
    一年内无消费: idleFor(365),
    自定义时间段: ownPeriod,
  });

/**
 * The filter groups of the edition that lists members by years. `active` is the group about activity, which differs between the
 * lists.
 */
export const groupsOfYears = (active: FilterGroup | false) => [
  { code: 'bindWechart', name: '微信会员', items: yesNo },
  levels('vipTypeIds'),
  active,
  birthdays('birthdayDate'),
  isShown('sellsum') && sums('sellsum', '消费金额'),
  isShown('lastYearSum') && sums('lastYearSum', '去年消费'),
  isShown('newYearSum') && sums('newYearSum', '今年消费'),
  points('scoreRange'),
  isShown('have_coupon') && { code: 'haveCoupon', name: '是否有券', items: yesNo },
];
