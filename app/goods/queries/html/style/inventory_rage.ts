/*
 * Offers the filter groups of one brand, read from the server. The groups keep the reply's order,
 * and a reply's key decides the name under which the choice is returned, as "year" becomes
 * `style_year_code`.
 */
import { Vek } from 'core';
import { type FilterGroup, filterPanel } from 'kit';
import { askChoices } from '../../_asking';
import { readAnewOnReset, sortTitle, valuesOf } from '../../_filters';

const { brand_id = '', without } = device.page.params;

async function getFilters(): Promise<FilterGroup[] | undefined> {
  const reply = await askChoices('com.kelo.app.service.digest.QueryDigestFilterService', { brand_id });
  if (reply === undefined) return undefined;
  const known = new Map([
    ['year', { code: 'style_year_code', name: '年份' }],
    ['newTop', { code: 'style_month_code', name: '季节' }],
    ['sex', { code: 'sex', name: '性别' }],
    ['category', { code: 'category', name: '品类' }],
    ['sort', { code: 'sort', name: sortTitle() }],
    ['styleClassSubList', { code: 'styleClassSubList', name: '小类' }],
  ]);
  return Object.entries(Vek.getJson(reply)).flatMap(([key, entries]) => {
    const group = known.get(key);
    // An empty array vanishes in `flatMap`, so unknown keys and the group named by `without` are
    // skipped.
    return group && key !== without ? { ...group, items: valuesOf(entries) } : [];
  });
}

/** Asks which goods of a brand count in its sell-through. */
export const page = filterPanel(() => [getFilters], { isWhole: true });

readAnewOnReset();
