import { visibleStores } from '../server/ask';
import type { Database } from '../server/database';
import type { Store } from '../stores/tables/places';
import type { Sku, Style, StyleColor } from './tables/goods';
import { round } from '../reports/figures';
import { byId } from '../server/lookup';
import type { Ask } from '../server/service';

/** The SKU, style colour or style that belongs to a typed or scanned code; undefined for an unknown code. */
export function findGoods(db: Database, typed: string): { sku?: Sku; styleColor?: StyleColor; style: Style } | undefined {
  const code = typed.trim().toUpperCase();
  const sku = byId(db.skus, code) ?? db.skus.find(({ barcode }) => barcode === code);
  const styleColor = byId(db.styleColors, sku?.styleColorId ?? code);
  const style = byId(db.styles, styleColor?.styleId ?? code);
  return style && { sku, styleColor, style };
}

export const stockOf = (db: Database, storeId: string, skuId: string) =>
  byId(db.stock, storeId + skuId) ?? { onHand: 0, free: 0, inTransit: 0, quota: 0 };

/** The stores whose goods a call asks about: the one that it names, the user's own, or all that the user looks after. */
export function storesAsked({ db, user, store }: Ask): Store[] {
  if (store) return [store];
  return user.type === '2' ? [] : visibleStores(db, user);
}

/** The warehouses that supply these stores. */
export const warehousesOf = (db: Database, ...stores: Store[]) =>
  db.stores.filter(({ kind, regionCode }) => kind === 'warehouse' && stores.some((one) => one.regionCode === regionCode));

/** All stores in the cities of these stores. */
export const inCitiesOf = (db: Database, ...stores: Store[]) =>
  db.stores.filter(({ kind, cityCode }) => kind === 'store' && stores.some((one) => one.cityCode === cityCode));

/** How many pieces of a SKU all stores that sell over all channels have in stock. */
export const channelStock = (db: Database, skuId: string) =>
  db.stores.reduce((sum, store) => sum + (store.channelId > 0 ? stockOf(db, store.id, skuId).free : 0), 0);

function shelfOf(db: Database, storeId: string, skuId: string) {
  const id = storeId + skuId;
  let shelf = byId(db.stock, id);
  if (!shelf) db.stock.push((shelf = { id, storeId, skuId, onHand: 0, free: 0, inTransit: 0, quota: 0 }));
  return shelf;
}

/** Takes pieces out of a store's stock. A number below 0 puts them back. */
export function takeStock(db: Database, storeId: string, skuId: string, pieces: number): void {
  const shelf = shelfOf(db, storeId, skuId);
  shelf.onHand = round(shelf.onHand - pieces);
  shelf.free = round(shelf.free - pieces);
}

/** Adds pieces to those on their way to a store. A number below 0 takes them off again. */
export function expectStock(db: Database, storeId: string, skuId: string, pieces: number): void {
  const shelf = shelfOf(db, storeId, skuId);
  shelf.inTransit = Math.max(0, round(shelf.inTransit + pieces));
}
