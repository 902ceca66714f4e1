import { stockOf, takeStock } from '../../goods/shelves';
import type { Database } from '../../server/database';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import { type Ask, Refusal } from '../../server/service';
import type { Comparison, Stocktake } from './tables/stocktakes';

export function stocktakeOf({ db, text }: Ask): Stocktake {
  const stocktake = byId(db.stocktakes, text('p0670_id'));
  if (!stocktake) throw new Refusal('盘点单不存在');
  return stocktake;
}

/** The stock-take that a call names. It has to be in a state in which its counts and its head can still be changed. */
export function openStocktake(ask: Ask): Stocktake {
  const stocktake = stocktakeOf(ask);
  if (stocktake.state !== 'counting' && stocktake.state !== 'compared') throw new Refusal('差异已确认，不能修改盘点单');
  return stocktake;
}

export const countOf = ({ counts }: Stocktake, skuId: string): number => counts.find((one) => one.skuId === skuId)?.quantity ?? 0;

export function setCount(db: Database, stocktake: Stocktake, skuId: string, quantity: number): void {
  if (!byId(db.skus, skuId)) throw new Refusal('没有找到该商品');
  if (!Number.isInteger(quantity) || quantity < 0 || quantity > 99999) throw new Refusal('盘点数量不正确');
  const count = stocktake.counts.find((one) => one.skuId === skuId);
  if (count) count.quantity = quantity;
  else stocktake.counts.push({ skuId, quantity });
  stocktake.isOutdated = true;
}

/**
 * The counted quantities by SKU. A clerk who counts pieces of a colour looks at all its sizes, so sizes without a count are sold
 * out. In a full count, all goods without a count are. A colour with only zeros wasn't counted: a number that was typed by
 * mistake and removed must not empty the shelf.
 */
function countedIn(db: Database, { storeId, isFull, counts }: Stocktake): Map<string, number> {
  const counted = new Map(counts.filter(({ quantity }) => quantity).map(({ skuId, quantity }) => [skuId, quantity]));
  const colorOf = (skuId: string) => byId(db.skus, skuId)!.styleColorId;
  const colors = new Set([...counted.keys()].map(colorOf));
  for (const shelf of db.stock) {
    const isHere = shelf.storeId === storeId && shelf.onHand && !counted.has(shelf.skuId);
    if (isHere && (isFull || colors.has(colorOf(shelf.skuId)))) counted.set(shelf.skuId, 0);
  }
  return counted;
}

/** Compares the counted quantities with the stock in the books. */
export function compare(db: Database, stocktake: Stocktake): void {
  const counted = countedIn(db, stocktake);
  if (!counted.size) throw new Refusal('还没有盘点商品，不能生成差异');
  const comparisons = [...counted].map(([skuId, quantity]): Comparison => {
    const { onHand, inTransit } = stockOf(db, stocktake.storeId, skuId);
    return { skuId, booked: onHand, inTransit, counted: quantity };
  });
  Object.assign(stocktake, { state: 'compared', comparisons, comparedAt: now(), isOutdated: false, acceptsShortage: false });
}

export const difference = ({ counted, booked }: Comparison): number => counted - booked;

export function confirm({ user }: Ask, stocktake: Stocktake): void {
  if (stocktake.state !== 'compared') throw new Refusal('请先生成差异');
  if (stocktake.isOutdated) throw new Refusal('差异已过期，请重新生成差异');
  Object.assign(stocktake, { state: 'confirmed', confirmedBy: user.id, confirmedAt: now() });
}

export function withdraw(stocktake: Stocktake): void {
  if (stocktake.state !== 'confirmed') throw new Refusal('差异还没有确认');
  Object.assign(stocktake, { state: 'compared', confirmedBy: '', confirmedAt: '', acceptsShortage: false });
}

/** Goods that are promised to customers, but would be missing after the differences are booked. */
export const shortages = (db: Database, { storeId, comparisons }: Stocktake): Comparison[] =>
  comparisons.filter((one) => difference(one) < 0 && stockOf(db, storeId, one.skuId).free + difference(one) < 0);

/** The stock-take that a call names. Its differences have to be confirmed and up to date. */
export function confirmedStocktake(ask: Ask): Stocktake {
  const stocktake = stocktakeOf(ask);
  if (stocktake.state !== 'confirmed') throw new Refusal('请先确认差异');
  if (stocktake.isOutdated) throw new Refusal('差异已过期，请取消确认后重新生成差异');
  return stocktake;
}

/** Corrects the stock by the differences. Sales since the comparison aren't undone by that. */
export function submit(ask: Ask): void {
  const { db, user } = ask;
  const stocktake = confirmedStocktake(ask);
  if (!stocktake.acceptsShortage && shortages(db, stocktake).length) throw new Refusal('库存检查未通过，不能提交');
  for (const one of stocktake.comparisons) takeStock(db, stocktake.storeId, one.skuId, -difference(one));
  Object.assign(stocktake, { state: 'submitted', submittedBy: user.id, submittedAt: now() });
  // If another stock-take has found the same difference, it must be compared again, or the difference would be booked twice.
  const corrected = new Set(stocktake.comparisons.filter(difference).map(({ skuId }) => skuId));
  for (const other of db.stocktakes) {
    if (other.storeId === stocktake.storeId && other.comparisons.some(({ skuId }) => corrected.has(skuId)))
      other.isOutdated = true;
  }
}

/** Transfers up to the day of the count that still wait to be sent or to be received, so the books aren't complete. */
export const unposted = (db: Database, { storeId, date }: Stocktake) =>
  db.transfers.filter(
    (one) =>
      one.date <= date &&
      ((one.state === 'open' && one.fromStoreId === storeId) || (one.state === 'shipped' && one.toStoreId === storeId)),
  );
