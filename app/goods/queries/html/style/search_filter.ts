import { VekApi } from 'core';
import { type FilterGroup, filterPanel, rowsOf, text } from 'kit';
import { askChoices } from '../../_asking';
import { readAnewOnReset, sortTitle, valuesOf } from '../../_filters';

const switches: FilterGroup[] = [
  { code: 'stock_query', name: '库存', multi: '1', items: { 有库存商品: '1' } },
  { code: 'user_concern', name: '商品关注', multi: '1', items: { 我关注的: '1' } },
];

/** The groups of a reply that have a title here, in the reply's order. */
const groupsOf = (reply: unknown, titles: Record<string, string>) =>
  rowsOf(reply)
    .map((entry) => ({ code: text(entry, 'name'), items: valuesOf(VekApi.getVal(entry, 'list', '1')) }))
    .filter(({ code }) => Object.hasOwn(titles, code))
    .map((group) => ({ ...group, name: titles[group.code], multi: '1' }));

async function getFilters(): Promise<FilterGroup[] | undefined> {
  const depot_id = VekApi.getLoginUser().DEPARTID;
  const reply = await askChoices('keloBrelService.clothing.QueryClothingStyleFilterService', { depot_id });
  if (reply === undefined) return undefined;
  return groupsOf(reply, {
    brandGroup: '品牌集合',
    brandGroupSub: '品牌',
    year: '年份',
    month: '季度',
    category: '品类',
    sort: sortTitle(),
  });
}

/** The kinds and classes of the chosen brands. The list of goods takes them by their names, not by their codes. */
async function getKindClassFilter(): Promise<FilterGroup[] | undefined> {
  const reply = await askChoices(
    'keloBrelService.clothing.QueryKindClassFilterService',
    { depot_id: VekApi.getLoginUser().DEPARTID, brand_ids: page.getSelects().brandGroupSub ?? '' },
    '获取种类大小类查询条件失败',
  );
  if (reply === undefined) return undefined;
  return groupsOf(reply, { sex: '性别', kind: '种类', styleClass: '大类', styleClassSub: '小类' }).map((group) => ({
    ...group,
    items: group.items.map(({ name, value }) => ({ name, value: value && name })),
  }));
}

const table = [switches, getFilters, getKindClassFilter];

/** Asks which goods the goods tab shows. */
export const page = filterPanel(() => table, {
  isWhole: true,
  fallsBack: true,
  onTap: (code) => code === 'brandGroupSub' && page.reload(table.indexOf(getKindClassFilter)),
});

readAnewOnReset();
