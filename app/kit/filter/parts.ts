import { Brel, Dates, datesOf, isStoreUser, type ServerRecord, Vek, VekApi } from 'core';
import type { FilterGroup, FilterValue } from './panel';

// What the tables of several filter panels have in common.

export const yesNo = { 是: '1', 否: '0' };
export const amounts = { '0-500': '0,500', '500-1000': '500,1000', '1000-3000': '1000,3000', '3000-5000': '3000,5000' };

/** The days from so many before today up to today, as a value of a range. */
export const lastDays = (count: number): string =>
  [-count, 0].map((days) => Dates.format(Dates.addDays(new Date(), days), 'yyyy-MM-dd')).join();

/** The same for today ("1"), this week ("2"), this month ("3") or this year ("5"). */
export function period(type: string): string {
  const { start, end } = datesOf(type, true);
  return `${start},${end}`;
}

export const ownPeriod: FilterValue = { value: '-1', valueType: 'date' };

/** The levels of members in the stores that a page is about; for the people of a store, in their own. */
export async function cardTypes(code: string, depot_filters?: ServerRecord): Promise<FilterGroup | undefined> {
  let isKnown = false;
  const { DEPARTID } = VekApi.getLoginUser();
  const scope = Brel.getDepotV2Query(depot_filters);
  if (isStoreUser()) scope.depot_ids ||= DEPARTID;
  const types = await Brel.getCardTypeList(scope, (_, result) => (isKnown = result.success));
  const items = types.map((type) => ({
    name: Vek.getVal(type, 'card_type_name', '1'),
    value: Vek.getVal(type, 'card_type_id', '1'),
  }));
  return isKnown ? { code, name: '会员等级', multi: '1', items: items.filter(({ name, value }) => name && value) } : undefined;
}
