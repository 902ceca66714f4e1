import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';

/** Pieces that a store has sold at the times that `counts` takes, by the id of their style or style colour. */
export function piecesSold(
  db: Database,
  storeId: string | undefined,
  by: 'styleId' | 'styleColorId',
  counts: (time: string) => boolean,
): (id: string) => number {
  const pieces = new Map<string, number>();
  for (const bill of db.bills) {
    if (bill.storeId !== storeId || bill.state !== 'settled' || !counts(bill.soldAt)) continue;
    for (const { skuId, quantity } of bill.lines) {
      const id = byId(db.skus, skuId)?.[by] ?? '';
      pieces.set(id, (pieces.get(id) ?? 0) + quantity);
    }
  }
  return (id) => pieces.get(id) ?? 0;
}
