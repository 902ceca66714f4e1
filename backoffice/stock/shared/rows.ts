import { skuRow } from '../../goods/rows';
import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Ask } from '../../server/service';

/** A store's name with its code in front, as bills show it. */
export function storeLabel(db: Database, id: string): string {
  const store = byId(db.stores, id);
  return store ? `[${store.code}]${store.name}` : '';
}

/** A line of a bill with one SKU. */
export function skuLineRow({ db, user }: Ask, skuId: string, quantity: number) {
  const sku = byId(db.skus, skuId)!;
  return {
    ...skuRow(db, sku, user),
    BILLSUB_NUMS: quantity,
    BILLSUB_SPRICE: sku.price,
    BILLSUB_SSUM: round(quantity * sku.price),
  };
}
