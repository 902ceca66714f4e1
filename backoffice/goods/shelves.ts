import { visibleStores } from '../server/ask';
import type { Database } from '../server/database';
import type { Store } from '../stores/tables/places';
import type { Sku, Style, StyleColor } from './tables/goods';
import { round } from '../reports/figures';
import { byId } from '../server/lookup';
import type { Ask } from '../server/service';

/** What a typed or scanned code means: a SKU, a style colour or a whole style; nothing when nobody knows it. */
export function findGoods(db: Database, typed: string): { sku?: Sku; styleColor?: StyleColor; style: Style } | undefined {
  const code = typed.trim().toUpperCase();
  const sku = byId(db.skus, code) ?? db.skus.find(({ barcode }) => barcode === code);
  const styleColor = byId(db.styleColors, sku?.styleColorId ?? code);
  const style = byId(db.styles, styleColor?.styleId ?? code);
  return style && { sku, styleColor, style };
}

export const stockOf = (db: Database, storeId: string, skuId: string) =>
  byId(db.stock, storeId + skuId) ?? { onHand: 0, free: 0, inTransit: 0, quota: 0 };

/** The stores whose goods a call asks about: the one it names, else the user's own, or all that he looks after. */
export function storesAsked({ db, user, store }: Ask): Store[] {
  if (store) return [store];
  return user.type === '2' ? [] : visibleStores(db, user);
}

/** The warehouses that supply these stores. */
export const warehousesOf = (db: Database, ...stores: Store[]) =>
  db.stores.filter(({ kind, regionCode }) => kind === 'warehouse' && stores.some((one) => one.regionCode === regionCode));

/** These stores and the others of their cities. */
export const inCitiesOf = (db: Database, ...stores: Store[]) =>
  db.stores.filter(({ kind, cityCode }) => kind === 'store' && stores.some((one) => one.cityCode === cityCode));

/** What all stores of the omni-channel could send of a SKU. */
export const channelStock = (db: Database, skuId: string) =>
  db.stores.reduce((sum, store) => sum + (store.channelId > 0 ? stockOf(db, store.id, skuId).free : 0), 0);

function shelfOf(db: Database, storeId: string, skuId: string) {
  const id = storeId + skuId;
  let shelf = byId(db.stock, id);
  if (!shelf) db.stock.push((shelf = { id, storeId, skuId, onHand: 0, free: 0, inTransit: 0, quota: 0 }));
  return shelf;
}

/** Takes pieces off a store's shelf, or puts them back when there are less than none. */
export function takeStock(db: Database, storeId: string, skuId: string, pieces: number): void {
  const shelf = shelfOf(db, storeId, skuId);
  shelf.onHand = round(shelf.onHand - pieces);
  shelf.free = round(shelf.free - pieces);
}

/** Notes pieces that are on their way to a store, or no longer are when there are less than none. */
export function expectStock(db: Database, storeId: string, skuId: string, pieces: number): void {
  const shelf = shelfOf(db, storeId, skuId);
  shelf.inTransit = Math.max(0, round(shelf.inTransit + pieces));
}
