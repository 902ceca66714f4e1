/*
 * Flattens one bill line into a row of SKU fields followed by the line's own quantities, prices
 * and ids.
 */
import type { BillLine } from './tables/selling';
import type { User } from '../clerks/tables/people';
import { skuRow } from '../goods/rows';
import { costOf, round } from '../reports/figures';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';

/**
 * The line's fields come last, so they win over SKU fields of the same name. The rate keeps six
 * decimals: 200 / 300 gives 0.666667.
 */
export const lineRow = (db: Database, line: BillLine, user: User) => ({
  ...skuRow(db, byId(db.skus, line.skuId)!, user),
  billsub_id: line.id,
  billsub_nums: line.quantity,
  billsub_xprice: line.tagPrice,
  billsub_sprice: round(line.price),
  billsub_rate: Math.round((line.price / line.tagPrice) * 1e6) / 1e6,
  billsub_free: line.isGift ? 1 : 0,
  billsub_return: line.isReturn ? '1' : '0',
  billsub_remark: line.remark ?? '',
  location_id: line.floorId ?? '',
  clerk_id: line.clerkId ?? '',
  p0320_id: line.mallActivityId ?? '',
  xsum: round(line.quantity * line.tagPrice),
  ssum: round(costOf(line)),
});
