/*
 * Turns a stock-take into the rows that the phone shows: its head, and the counted styles with
 * their sizes. Both are worked out from the stored counts and comparisons on each call, and
 * nothing is changed. The differences in the head come from the last comparison, so they can lag
 * behind the counts until the stock-take is compared again.
 */
import { skuRow, styleColorRow } from '../../goods/rows';
import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Ask } from '../../server/service';
import { skusOfVersion } from '../shared/matrix';
import { storeLabel } from '../shared/rows';
import { countOf, difference } from './counting';
import type { Stocktake } from './tables/stocktakes';

/**
 * The first four numbers follow the order in which a stock-take moves on; withdrawing a
 * confirmation goes back from 2 to 1.
 */
export const stateCodes = { counting: 0, compared: 1, confirmed: 2, submitted: 3, reviewed: 4 };

const nameOf = (db: Database, userId: string) => byId(db.users, userId)?.name ?? '';

export const piecesOf = ({ counts }: Stocktake): number => counts.reduce((sum, { quantity }) => sum + quantity, 0);

/** The head of a stock-take, for all pages. */
export function stocktakeRow(db: Database, stocktake: Stocktake) {
  // Prices are read at the time of the call, so the sums follow a later change of price. The
  // lookup relies on `setCount`, which refuses unknown SKUs.
  const priceOf = (skuId: string) => byId(db.skus, skuId)!.price;
  const { counts, comparisons } = stocktake;
  // With 3 pieces counted, 5 booked and a price of 100, `BILL_NUM` is 3, `BILL_CNUMS` is -2,
  // `BILL_XSUM` is 300 and `BILL_SSUM` is -200.
  return {
    P0670_ID: stocktake.id,
    BILL_ID: stocktake.code,
    BILL_STATE: stateCodes[stocktake.state],
    BILL_TYPE: stocktake.isFull ? 0 : 1,
    BILL_SETDATE: stocktake.date,
    BILL_STYLE_SORT: stocktake.category,
    BILL_REMARK: stocktake.remark,
    DEPARTMENT_NAME: storeLabel(db, stocktake.storeId),
    SET_DEPARTMENT: storeLabel(db, stocktake.storeId),
    BILL_NUM: piecesOf(stocktake),
    BILL_CNUMS: comparisons.reduce((sum, one) => sum + difference(one), 0),
    BILL_XSUM: round(counts.reduce((sum, { skuId, quantity }) => sum + quantity * priceOf(skuId), 0)),
    BILL_SSUM: round(comparisons.reduce((sum, one) => sum + difference(one) * priceOf(one.skuId), 0)),
    BILL_CREATE_NAME: nameOf(db, stocktake.createdBy),
    BILL_CREATE_DATE: stocktake.createdAt,
    BILL_NUM_SURENAME: nameOf(db, stocktake.submittedBy),
    BILL_NUM_SUREDATE: stocktake.submittedAt,
    BILL_SUBMIT_DATE: stocktake.submittedAt,
    BILL_LOCKNAME: nameOf(db, stocktake.confirmedBy),
    BILL_LOCKDATE: stocktake.confirmedAt,
  };
}

/** The counted styles, each with all colours and sizes of its version. */
export function styleRows(ask: Ask, stocktake: Stocktake) {
  const { db, user } = ask;
  // The key joins style and version, so a style counted in several colours gives one entry. It
  // keeps the place of its first count but holds the SKU of its last, whose colour then supplies
  // the row's style colour fields. Counts of zero are included, so a style whose numbers were all
  // set to 0 stays listed.
  const versions = new Map(
    stocktake.counts.map(({ skuId }) => {
      const sku = byId(db.skus, skuId)!;
      return [sku.styleId + sku.versionId, sku];
    }),
  );
  return [...versions.values()]
    .map((sku) => {
      const subList = skusOfVersion(db, sku.styleId, sku.versionId).map((one) => {
        // A size without a count gives 0 here, so the phone gets the complete set of sizes.
        const counted = countOf(stocktake, one.id);
        const { clothing_id, style_id, stylever_id, color_id, color_name, size_id, size_name } = skuRow(db, one, user);
        const ids = { clothing_id, style_id, stylever_id, color_id, color_name, size_id, size_name };
        return { ...ids, bill_nums: counted, size_nums: counted, nUM: counted };
      });
      const bill_nums = subList.reduce((sum, one) => sum + one.bill_nums, 0);
      return { ...styleColorRow(db, byId(db.styleColors, sku.styleColorId)!, user), bill_nums, subList };
    })
    .filter(({ style_id, style_name, subList }) =>
      ask.matches(style_id, style_name, ...subList.map(({ clothing_id }) => clothing_id)),
    );
}
