/*
 * Lists style colours with their stock, sales and notices, and adds up the stock of everything
 * that fits. Both services select through `askedGoods`, so the same search and filter give a list
 * and totals that agree. Stock is summed over the stores asked for, while notices look at the
 * store of the call.
 */
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import { styleColorRow } from '../../rows';
import { findGoods, storesAsked } from '../../shelves';
import type { Style } from '../../tables/goods';
import { isRecommended } from '../../tables/wishes';
import { kindFilter, styleFilter, traitFilter } from '../../traits';
import { piecesSold } from '../sales';

/**
 * One object supplies both the accepted keys and the filter, so a trait added to it reaches both.
 */
const traitKeys = { ...styleFilter, ...kindFilter };
/** The filter panel only sends the groups that the store has, so every key can be missing. */
const filterKeys = ['stock_query', 'user_concern', ...Object.keys(traitKeys)].map((key) => `${key}?`).join(' ');

/** The style colours that fit the search and the filter, with the stock of the stores. */
function askedGoods(ask: Ask) {
  const { db, user, text } = ask;
  const storeIds = new Set(storesAsked(ask).map(({ id }) => id));
  // A SKU held in several stores adds to the pieces each time but enters the set once: 2 in one
  // store and 3 in another give 5 pieces and 1 SKU.
  const held = new Map<string, { free: number; onHand: number; skus: Set<string> }>();
  for (const { storeId, skuId, free, onHand } of db.stock) {
    const id = storeIds.has(storeId) && byId(db.skus, skuId)?.styleColorId;
    if (!id) continue;
    const sum = held.get(id) ?? { free: 0, onHand: 0, skus: new Set() };
    // Stock records at zero or below still count in the sums, but not as a SKU in stock.
    if (onHand > 0) sum.skus.add(skuId);
    held.set(id, { free: sum.free + free, onHand: sum.onHand + onHand, skus: sum.skus });
  }
  const hasTraits = traitFilter(ask, traitKeys);
  // Goods found by their code pass the search even if the text doesn't match. They are compared by
  // identity; when nothing is found, undefined equals no style colour.
  const scanned = findGoods(db, text('styname'))?.styleColor;
  // The zeros come before the spread, so colours without stock records keep them and stay in the
  // list unless `stock_query` is 1.
  return db.styleColors
    .map((goods) => ({
      goods,
      style: byId(db.styles, goods.styleId)!,
      free: 0,
      onHand: 0,
      skus: new Set(),
      ...held.get(goods.id),
    }))
    .filter(
      ({ goods, style, onHand }) =>
        (goods === scanned || ask.matches(goods.id, style.name)) &&
        hasTraits(style) &&
        (text('stock_query') !== '1' || onHand > 0) &&
        (text('user_concern') !== '1' || goods.followerIds.includes(user.id)),
    );
}

export function noticesOf({ db, store }: Ask, style: Style): string[] {
  // The first style in the table sets the newest year and season, so the table's order matters
  // here.
  const [newest] = db.styles;
  return Object.entries({
    新品: style.yearCode === newest.yearCode && style.seasonCode === newest.seasonCode,
    主推: db.featured.some((one) => one.styleId === style.id && one.storeId === store?.id && isRecommended(db)(one)),
    折扣: style.salePrice < style.tagPrice,
    赠品: style.isGift,
  }).flatMap(([notice, holds]) => (holds ? notice : []));
}

service(
  'keloBrelService.clothing.PageQueryClothingListService',
  { form: 'invoke', keys: `pageindex pagesize user_id depot_id styname order_by order_type begDate endDate ${filterKeys}` },
  (ask) => {
    const { db, user } = ask;
    const sold = piecesSold(db, storesAsked(ask), 'styleColorId', ask.during);
    // Rows are built after paging, so the fuller lookups run only for the page shown.
    const { data, total } = ask.page(
      ask.sorted(askedGoods(ask), {
        0: ({ free }) => free,
        1: ({ goods }) => goods.tagPrice,
        2: ({ style }) => style.yearCode,
        3: ({ goods }) => sold(goods.id),
      }),
    );
    const rows = data.map(({ goods, style, free }) => ({
      ...inCapitals(styleColorRow(db, goods, user)),
      KP_STOCK: free,
      SALE_NUM: sold(goods.id),
      STYLE_NOTICES: noticesOf(ask, style),
    }));
    return { data: rows, total };
  },
);

service(
  'keloBrelService.clothing.QueryClothingStockNumsService',
  { form: 'invoke', keys: `user_id depot_id styname ${filterKeys}` },
  (ask) => {
    const found = askedGoods(ask);
    // These totals cover all the goods found. A SKU has one style colour, so adding up the set
    // sizes counts none twice.
    return {
      STOCK_NUM: found.reduce((sum, { onHand }) => sum + onHand, 0),
      SKU_NUM: found.reduce((sum, { skus }) => sum + skus.size, 0),
    };
  },
);
