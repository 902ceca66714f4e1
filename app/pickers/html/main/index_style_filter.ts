import { Brel, Vek, VekApi } from 'core';
import { filterPanel, type FilterGroup } from 'kit';

const { depot_filters, hideFilter } = device.page.params;

const isShown = (group: FilterGroup) => String(Vek.getVal(hideFilter, Vek.getVal(group, 'code', '1'), '1')) !== '1';

/** The groups of filters that the server offers for a list of goods. It takes one value of each group. */
async function loadGroups(): Promise<FilterGroup[] | undefined> {
  const service = 'MiraBrelService.clothing.QueryClothingFilterService';
  const { success, data } = await VekApi.invoke(service, Brel.getDepotV2Query(depot_filters));
  if (!success) return undefined;
  const groups = Vek.getJson(data);
  return Array.isArray(groups) ? groups.filter(isShown).map((group) => ({ ...group, multi: '' })) : [];
}

/** Asks which goods a list shows. */
export const page = filterPanel(
  () => [[{ code: 'isGift', name: '是否赠品', items: { 是: '1', 否: '0' } }].filter(isShown), loadGroups],
  { isWhole: true, upToToday: true },
);
