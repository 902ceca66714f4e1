import { Dates, Lang } from 'core';
import { FilterParts, type FilterGroup, type FilterValue } from 'kit';

const { amounts, cardTypes, lastDays, period } = FilterParts;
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

/** Of a birthday the year doesn't count. */
const anyYear = (days: string) => days.replace(/\d{4}-/g, '');
const nextDays = (count: number) =>
  [0, count - 1].map((days) => Dates.format(Dates.addDays(new Date(), days), 'yyyy-MM-dd')).join();

export const birthdays = (code: string) =>
  isShown('birth') &&
  range(code, '生日', {
    本月生日: anyYear(period('3')),
    近30天生日: anyYear(nextDays(30)),
    今日生日: anyYear(period('1')),
    自定义时间段: { value: '-1', valueType: 'date_day' },
  });

/** The periods in which members have bought something, each with these further fields of the answer. */
export const buyingPeriods = (ex_attr?: FilterValue['ex_attr']): Record<string, FilterValue> => ({
  本月内有消费: { value: period('3'), ex_attr },
  三个月内有消费: { value: lastDays(90), ex_attr },
  半年内有消费: { value: lastDays(180), ex_attr },
  一年内有消费: { value: lastDays(365), ex_attr },
});
