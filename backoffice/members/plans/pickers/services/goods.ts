/*
 * Lets a clerk pick goods for a member's plan: a searchable list of style colours, recommendations
 * from what she has bought, and the sizes of one style colour. Both lists run through `listGoods`,
 * which applies search, quick filter, sorting and paging, and differ only in the extra test that
 * they hand over. Recommendations and sizes both start from `wardrobe`, which derives SKUs, styles
 * and classes from the member's bills.
 */
import { byId } from '../../../../server/lookup';
import { type Ask, Refusal, service, type Takes } from '../../../../server/service';
import { styleColorRow } from '../../../../goods/rows';
import type { StyleColor } from '../../../../goods/tables/goods';
import { noticesOf } from '../../../../goods/catalog/services/tab';
import { traitFilter } from '../../../../goods/traits';
import { billsOf, memberOf } from '../../../detail/member';

const paged = 'pageindex pagesize user_id depot_id styname query_type order_by order_type';
const takes: Takes = { form: 'invoke', keys: `${paged} vip_id`, search: 'styname' };

/** How many pieces of each style colour the store can sell. */
function stockOfStore({ db, store }: Ask) {
  // Stock is kept by SKU, so the sizes are added up: 3 free in one size and 2 in another make 5.
  // The map is built once for the call, and the returned function only looks up, which matters
  // because the filter and the sorting ask for many goods. Goods without a stock row count as 0.
  const free = new Map<string, number>();
  for (const { storeId, skuId, free: pieces } of db.stock) {
    // `id` is false for another store and undefined for an unknown SKU. Both are skipped below.
    const id = storeId === store?.id && byId(db.skus, skuId)?.styleColorId;
    if (id) free.set(id, (free.get(id) ?? 0) + pieces);
  }
  return ({ id }: StyleColor) => free.get(id) ?? 0;
}

function listGoods(ask: Ask, isMeant: (goods: StyleColor) => boolean) {
  const { db, user, text } = ask;
  const stock = stockOfStore(ask);
  // The first style stands for the newest season, so quick filter 1 depends on the order of
  // `db.styles`.
  const [newest] = db.styles;
  const styleOf = ({ styleId }: StyleColor) => byId(db.styles, styleId)!;
  const filters: Record<string, (goods: StyleColor) => boolean> = {
    1: (goods) => styleOf(goods).yearCode === newest.yearCode && styleOf(goods).seasonCode === newest.seasonCode,
    2: (goods) => stock(goods) > 0,
    3: ({ followerIds }) => followerIds.includes(user.id),
    4: (goods) => styleOf(goods).yearCode === String(new Date().getFullYear()),
    5: (goods) => styleOf(goods).yearCode === String(new Date().getFullYear() - 1),
  };
  // An empty or unknown `query_type` filters nothing.
  const passes = filters[text('query_type')] ?? (() => true);
  const found = db.styleColors.filter((goods) => ask.matches(goods.id, styleOf(goods).name) && passes(goods) && isMeant(goods));
  const sorted = ask.sorted(found, {
    // Joined as text, the codes sort by year first and by season within it.
    4: (goods) => styleOf(goods).yearCode + styleOf(goods).seasonCode,
    2: ({ tagPrice }) => tagPrice,
    3: stock,
  });
  // Rows and notices are made after paging, so they are worked out only for the goods on the page.
  const { data, total } = ask.page(sorted);
  return {
    data: data.map((goods) => ({ ...styleColorRow(db, goods, user), style_notices: noticesOf(ask, styleOf(goods)) })),
    total,
  };
}

/** The styles that a member has bought, and their classes. */
function wardrobe(ask: Ask) {
  // Each step goes from the finer to the coarser: bill lines to SKUs, to styles, to classes. The
  // sets drop repeats, so buying a style in two sizes gives two SKUs but one style.
  const { db } = ask;
  const skuIds = new Set(billsOf(ask).flatMap(({ lines }) => lines.map(({ skuId }) => skuId)));
  const styleIds = new Set([...skuIds].map((id) => byId(db.skus, id)!.styleId));
  const classes = new Set([...styleIds].map((id) => byId(db.styles, id)!.classCode));
  return { skuIds, styleIds, classes };
}

/** A photo show sends `brand_id` instead of `vip_id`, to choose goods of some brand groups. */
service(
  'keloBrelService.service.clothing.ClothingDecaliListQueryService',
  { ...takes, keys: [`${paged} vip_id`, `${paged} brand_id`] },
  (ask) => {
    // The brand group belongs to the style, so each style colour is tested through its style.
    const isOfBrands = traitFilter(ask, { brand_id: 'brandGroup' });
    return listGoods(ask, ({ styleId }) => isOfBrands(byId(ask.db.styles, styleId)!));
  },
);

/** Styles that the member doesn't have yet, of the classes that she buys. */
service('keloBrelService.service_plan.RecommendByReturnPlanQueryService', takes, (ask) => {
  // A member without purchases has no classes. The condition on classes then falls away, as it
  // would otherwise leave her with no recommendations at all.
  const { styleIds, classes } = wardrobe(ask);
  return listGoods(
    ask,
    ({ styleId }) => !styleIds.has(styleId) && (!classes.size || classes.has(byId(ask.db.styles, styleId)!.classCode)),
  );
});

/** The sizes of a style colour, without those that the member has already. */
service(
  'keloBrelService.service_plan.StyleColorAndSizeQueryService',
  { form: 'invoke', keys: 'stylever_id vip_id stycolver_id' },
  (ask) => {
    const { db, text } = ask;
    const goods = byId(db.styleColors, text('stycolver_id'));
    if (!goods) throw new Refusal('没有找到该商品');
    memberOf(ask);
    const { skuIds } = wardrobe(ask);
    // `size_List` names each size of the style colour, including those she has. `is_list` repeats
    // the ones among them that she has bought, so the two have to be read together.
    const skus = db.skus.filter(({ styleColorId }) => styleColorId === goods.id);
    return {
      color_List: { color_id: goods.colorId, color_name: byId(db.colors, goods.colorId)!.name },
      size_List: skus.map(({ sizeId }) => ({ size_id: sizeId, size_name: byId(db.sizes, sizeId)!.name })),
      is_list: skus
        .filter(({ id }) => skuIds.has(id))
        .map(({ colorId, sizeId, versionId, styleId }) => ({
          color_id: colorId,
          size_id: sizeId,
          stylever_id: versionId,
          style_id: styleId,
        })),
    };
  },
);
