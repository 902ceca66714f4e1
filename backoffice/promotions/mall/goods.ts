import type { MallActivity } from '../../cashier/tables/mall';
import type { StyleColor } from '../../goods/tables/goods';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { GoodsGroup, GoodsPlan } from './tables/goodsGroups';

/** How many pieces of each style colour a store has. Style colours that the store doesn't carry are missing. */
export function storeStock(db: Database, storeId: string): Map<string, number> {
  const stock = new Map<string, number>();
  for (const { storeId: holder, skuId, onHand } of db.stock) {
    if (holder !== storeId) continue;
    const { styleColorId } = byId(db.skus, skuId)!;
    stock.set(styleColorId, (stock.get(styleColorId) ?? 0) + onHand);
  }
  return stock;
}

/** The store's goods that an activity covers; with `group` and `plan`, only the goods of these. */
export function goodsOf(db: Database, activity: MallActivity, group?: GoodsGroup, plan?: GoodsPlan): StyleColor[] {
  const groups = group ? [group] : db.goodsGroups.filter(({ id }) => activity.goodsGroupIds.includes(id));
  const codes = groups.flatMap(({ classCodes }) => classCodes);
  const isAll = !group && !activity.goodsGroupIds.length;
  const held = storeStock(db, activity.storeId);
  return db.styleColors.filter(({ id, styleId }) => {
    const style = byId(db.styles, styleId)!;
    return (
      held.has(id) && (isAll || codes.includes(style.classCode)) && (!plan || plan.isReduced === style.salePrice < style.tagPrice)
    );
  });
}
