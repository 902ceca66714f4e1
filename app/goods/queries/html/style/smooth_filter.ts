import { basePage, changePage } from 'core';
import { type FilterGroup, filterPanel, FilterParts, type FilterValue } from 'kit';

const hideDateCustom = Number(device.page.params.filters?.hideDateCustom) || 0;

const groups: (FilterGroup & { items: FilterValue[] })[] = [
  {
    code: 'discount',
    name: '折扣范围',
    type: 'range',
    items: [
      { name: '0.8-1', value: '0.8,1' },
      { name: '0.9-1', value: '0.9,1' },
      { name: '自定义', value: '-1', valueType: 'rate' },
    ],
  },
  {
    code: 'date',
    name: '销售周期',
    type: 'range',
    items: [
      ...[14, 15, 30, 60, 90, 365].map((days) => ({ name: `近${days}天`, value: FilterParts.lastDays(days - 1) })),
      ...(hideDateCustom === 1 ? [] : [{ name: '自定义时间段', ...FilterParts.ownPeriod }]),
    ],
  },
];

/** Asks at which discounts and in which period the goods have sold. */
export const page = filterPanel(() => groups, { hasAll: false });

const panel = basePage<typeof page>();
changePage<typeof page>({
  /** The answer also has the names of what was chosen. A range that isn't listed is the user's own, the last of its group. */
  getSelects() {
    const answer = panel.getSelects();
    for (const { code, items } of groups) {
      const range = `${answer[`${code}_beg`]},${answer[`${code}_end`]}`;
      answer[`${code}_text`] = (items.find(({ value }) => value === range) ?? items.at(-1)!).name!;
    }
    return Object.assign(answer, { hideDateCustom });
  },
});
