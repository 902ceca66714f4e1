// Which stores and which goods a page of sell-through counts.
import { $, type ServerRecord, VekApi } from 'core';
import { text } from 'kit';
import { askFilter } from '../../_filters';

export type Scope = Record<'checkName' | 'cityCodeArray' | 'depotIdArray' | 'filter_type' | 'depot_state', unknown>;

/** The stores that the opener has named. */
export function givenScope(): Scope {
  const { checkName = '', cityCodeArray = '', depotIdArray = '', filter_type = '', depot_state = '' } = device.page.params;
  return { checkName, cityCodeArray, depotIdArray, filter_type, depot_state };
}

const asJson = (ids: unknown) => (Array.isArray(ids) ? JSON.stringify(ids) : ids);

/** The keys that tell who asks, and about which stores. */
export const scopeKeys = (scope: Scope) => ({
  user_id: VekApi.getLoginUser().USERID,
  ...scope,
  cityCodeArray: asJson(scope.cityCodeArray),
  depotIdArray: asJson(scope.depotIdArray),
});

export const filterFields = ['style_year_code', 'style_month_code', 'category', 'sex', 'sort'];

/** The values of these fields of a filter. Empty ones are sent too. */
export function filterKeys(filter: ServerRecord | undefined, fields: string[]): Record<string, string> {
  return Object.fromEntries(fields.map((field) => [field, text(filter, field)]));
}

/** Marks the filter's button when the filter leaves out any goods. */
export function markFilter(keys: Record<string, string>): void {
  $('.filter-btn').toggleClass('active', Object.values(keys).some(Boolean));
}

/** Asks for a filter of goods. `without` names a group that is left out, because it would change nothing on the page. */
export const askGoodsFilter = (brand_id: string, filters?: ServerRecord, without?: string) =>
  askFilter('html/style/inventory_rage', 'styleSearchFilter', { brand_id, filters: { ...filters }, without });
