// What stores have in stock and have sold, added up by style colour or by SKU.
import type { Bill } from '../../cashier/tables/selling';
import { costOf, round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import { type Ask, Refusal } from '../../server/service';
import type { Store } from '../../stores/tables/places';
import type { Sku, StyleColor } from '../tables/goods';

interface Sold {
  pieces: number;
  amount: number;
  /** The value of the same goods at their tag prices. */
  tagAmount: number;
}

const nothingSold: Sold = { pieces: 0, amount: 0, tagAmount: 0 };

export const sum = <T>(rows: T[], value: (row: T) => number) => round(rows.reduce((all, row) => all + value(row), 0));
export const ratio = (part: number, whole: number) => (whole ? round(part / whole) : 0);

/** The part of the goods that has been sold, in percent. */
export const sellThrough = (sold: number, held: number) => (sold > 0 ? ratio(sold * 100, sold + Math.max(0, held)) : 0);

export function storeOf({ store }: Ask): Store {
  if (!store) throw new Refusal('店铺不存在');
  return store;
}

/** The stores, without warehouses, that have the `shared` field in common with this store; without `shared`, all stores. */
export const storesAround = (db: Database, store: Store, shared?: 'id' | 'cityCode' | 'regionCode' | 'companyId') =>
  db.stores.filter((other) => other.kind === 'store' && (!shared || other[shared] === store[shared]));

/** The sales of these stores. `during` narrows them to certain times. */
export function billsOf(db: Database, stores: Store[], during: (time: string) => boolean = () => true): Bill[] {
  const ids = new Set(stores.map(({ id }) => id));
  return db.bills.filter((bill) => bill.state === 'settled' && ids.has(bill.storeId) && during(bill.soldAt));
}

/** What the bills have sold, by the id in `key`. `share` says which part of a bill counts. */
export function soldBy(db: Database, bills: Bill[], key: keyof Sku = 'styleColorId', share: (bill: Bill) => number = () => 1) {
  const found = new Map<unknown, Sold>();
  for (const bill of bills) {
    const counted = share(bill);
    for (const line of bill.lines) {
      const id = byId(db.skus, line.skuId)![key];
      const { pieces, amount, tagAmount } = found.get(id) ?? nothingSold;
      found.set(id, {
        pieces: pieces + line.quantity * counted,
        amount: amount + costOf(line) * counted,
        tagAmount: tagAmount + line.quantity * line.tagPrice * counted,
      });
    }
  }
  return (id: string): Sold => {
    const { pieces, amount, tagAmount } = found.get(id) ?? nothingSold;
    return { pieces: round(pieces), amount: round(amount), tagAmount: round(tagAmount) };
  };
}

/** How many pieces the stores have of each style colour that they carry. */
export function heldIn(db: Database, stores: Store[], field: 'onHand' | 'free' = 'onHand'): Map<string, number> {
  const ids = new Set(stores.map(({ id }) => id));
  const found = new Map<string, number>();
  for (const stock of db.stock) {
    if (!ids.has(stock.storeId)) continue;
    const { styleColorId } = byId(db.skus, stock.skuId)!;
    found.set(styleColorId, (found.get(styleColorId) ?? 0) + stock[field]);
  }
  return found;
}

export const styleOf = (db: Database, { styleId }: StyleColor | Sku) => byId(db.styles, styleId)!;
export const skusOf = (db: Database, styleColorId: string) => db.skus.filter((sku) => sku.styleColorId === styleColorId);

/** Whether the call's search text occurs in the style colour's id or name. */
export const isSought = (ask: Ask, styleColor: StyleColor) => ask.matches(styleColor.id, styleOf(ask.db, styleColor).name);
