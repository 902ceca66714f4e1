import { channelStock, stockOf } from '../../goods/shelves';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Bill, BillLine } from '../tables/selling';
import { isBeingPaid } from './open';

/** How many pieces of a line the store lacks. Earlier lines with the same SKU get the stock first. */
export function lacking(db: Database, bill: Bill, line: BillLine): number {
  // The goods of a presale haven't arrived yet, so the stock doesn't matter.
  if (bill.mode === 2 || line.quantity <= 0) return 0;
  const earlier = bill.lines.slice(0, bill.lines.indexOf(line)).filter(({ skuId }) => skuId === line.skuId);
  const left = earlier.reduce((free, { quantity }) => free - quantity, stockOf(db, bill.storeId, line.skuId).free);
  return Math.max(0, line.quantity - Math.max(0, left));
}

const piecesOf = ({ lines, mode }: Bill, skuId: string): number =>
  mode === 2 ? 0 : lines.reduce((sum, line) => sum + (line.skuId === skuId ? line.quantity : 0), 0);

/** A SKU of which too little is left. Pieces that other customers have paid for, or are paying for, count as gone. */
export function findShortage(db: Database, bill: Bill): string | undefined {
  if (bill.mode === 2 || isBeingPaid(db, bill)) return undefined;
  const sendsFor = ({ storeId }: Bill) => byId(db.stores, storeId)!.channelId > 0;
  const isLinked = sendsFor(bill);
  const rivals = db.bills.filter(
    (other) =>
      other.state === 'open' &&
      other !== bill &&
      (other.storeId === bill.storeId || (isLinked && sendsFor(other))) &&
      isBeingPaid(db, other),
  );
  return bill.lines.find((line) => {
    const { skuId } = line;
    const promised = rivals.reduce((sum, other) => sum + Math.max(0, piecesOf(other, skuId)), 0);
    if (!lacking(db, bill, line) && !(promised && line.quantity > 0)) return false;
    const left = isLinked ? channelStock(db, skuId) : stockOf(db, bill.storeId, skuId).free;
    return left < piecesOf(bill, skuId) + promised;
  })?.skuId;
}

/** How many pieces of a returned line another store had sent. */
export function returning(db: Database, bill: Bill, line: BillLine): number {
  const sold = byId(db.bills, bill.soldBillId ?? '');
  const wasSent = sold?.delivery && sold.lines.some(({ skuId, shippingStoreId }) => skuId === line.skuId && shippingStoreId);
  return wasSent && line.quantity < 0 ? -line.quantity : 0;
}

/** The stores that sell over all channels and have at least this many pieces of a SKU. */
export const senders = (db: Database, skuId: string, pieces: number) =>
  db.stores.filter(({ id, channelId }) => channelId > 0 && stockOf(db, id, skuId).free >= Math.max(1, pieces));
