import { Dates, shareSystemParameter, Vek, VekApi } from 'core';

/** The period whose sales a stock table counts; without days it counts all. */
export interface SalesPeriod {
  begDate?: string;
  endDate?: string;
  /** The length of the period in years; 0 when all sales count. */
  years?: number;
}

const allYears = 999;

/** How many years of sales the store may look at: 0 or less sets no limit. Undefined after a failure, which is shown. */
export async function getSalesYears(): Promise<number | undefined> {
  const value = await shareSystemParameter('6008', VekApi.getLoginUser().DEPARTID);
  return value === undefined ? undefined : Vek.getFloatValue(value, 0, '2');
}

/** The period from so many years ago up to today. */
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

/** The text above a list that tells how many years of sales count; empty when all do. */
export const periodHint = (period?: SalesPeriod): string => (period?.years ? `商品销售数量只统计近${period.years}年数据` : '');
