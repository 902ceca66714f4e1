import { stockOf } from '../../goods/shelves';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Bill, BillLine } from '../tables/selling';

/** The pieces of a line that the store doesn't have. Earlier lines of the same SKU are served first. */
export function lacking(db: Database, bill: Bill, line: BillLine): number {
  // A presale sells what has yet to come.
  if (bill.mode === 2 || line.quantity <= 0) return 0;
  const earlier = bill.lines.slice(0, bill.lines.indexOf(line)).filter(({ skuId }) => skuId === line.skuId);
  const left = earlier.reduce((free, { quantity }) => free - quantity, stockOf(db, bill.storeId, line.skuId).free);
  return Math.max(0, line.quantity - Math.max(0, left));
}

/** The pieces of a line that come back after another store had sent them. */
export function returning(db: Database, bill: Bill, line: BillLine): number {
  const sold = byId(db.bills, bill.soldBillId ?? '');
  const wasSent = sold?.delivery && sold.lines.some(({ skuId, shippingStoreId }) => skuId === line.skuId && shippingStoreId);
  return wasSent && line.quantity < 0 ? -line.quantity : 0;
}

/** The stores that sell over all channels and have so many pieces of a SKU. */
export const senders = (db: Database, skuId: string, pieces: number) =>
  db.stores.filter(({ id, channelId }) => channelId > 0 && stockOf(db, id, skuId).free >= Math.max(1, pieces));
