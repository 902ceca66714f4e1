import { Dates, keepSystemParameter, Vek, VekApi } from 'core';

/** The days whose sales a stock table counts; without them it counts all. */
export interface SalesPeriod {
  begDate?: string;
  endDate?: string;
  /** How many years that is; 0 for all there are. */
  years?: number;
}

const allYears = 999;

/** How many years of sales the store may look at: 0 or less sets no limit. Undefined, and told, when it can't be read. */
export async function getSalesYears(): Promise<number | undefined> {
  const value = await keepSystemParameter('6008', VekApi.getLoginUser().DEPARTID);
  return value === undefined ? undefined : Vek.getFloatValue(value, 0, '2');
}

/** From so many years ago up to today. */
export function lastYears(years: number): { begDate: string; endDate: string } {
  const today = new Date();
  return { begDate: Dates.format(Dates.addYears(today, -years), 'yyyy-MM-dd'), endDate: Dates.format(today, 'yyyy-MM-dd') };
}

/** The period of edition vuq, which counts sales only as far back as the store's setting says. Undefined after a failure. */
export async function getSalesPeriod(): Promise<Required<SalesPeriod> | undefined> {
  const set = await getSalesYears();
  if (set === undefined) return undefined;
  const years = set > 0 && set !== allYears ? set : 0;
  return { ...lastYears(years || allYears), years };
}

/** What a list says of that above its rows; empty when all sales count. */
export const periodHint = (period?: SalesPeriod): string => (period?.years ? `商品销售数量只统计近${period.years}年数据` : '');
