import { expectStock, stockOf, takeStock } from '../../goods/shelves';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { worksFor } from '../../server/rights';
import { type Ask, Refusal } from '../../server/service';
import { skuLineRow } from '../shared/rows';
import { newLine, type Transfer, type TransferLine } from './tables/transfers';

/**
 * The transfer that a call names. It has to be in this state. An open transfer can only be changed by the sending store, a
 * shipped one only by the receiving store.
 */
export function transferOf(ask: Ask, state: 'open' | 'shipped'): Transfer {
  const transfer = byId(ask.db.transfers, ask.text('p0670_id'));
  if (!transfer || !worksFor(ask, state === 'open' ? transfer.fromStoreId : transfer.toStoreId)) throw new Refusal('单据不存在');
  if (transfer.state !== state) throw new Refusal(state === 'open' ? '单据已提交，不能修改' : '单据已收货，不能修改');
  return transfer;
}

/** The line of a SKU. If the transfer has none, a new line is added. */
export function lineFor(db: Database, transfer: Transfer, skuId: string): TransferLine {
  if (!byId(db.skus, skuId)) throw new Refusal('没有找到该商品');
  let line = transfer.lines.find((one) => one.skuId === skuId);
  if (!line) transfer.lines.push((line = newLine(db.newId(), skuId)));
  return line;
}

export function checkQuantity(quantity: number): number {
  if (!(quantity >= 0 && quantity <= 99999)) throw new Refusal('数量不正确');
  return quantity;
}

/** The lines with more pieces than the store has, as the phone shows them. */
export function shortLines(ask: Ask, { fromStoreId, lines }: Transfer, held: 'onHand' | 'free') {
  return lines.flatMap(({ skuId, quantity }) => {
    const stock = stockOf(ask.db, fromStoreId, skuId)[held];
    return quantity > stock ? [{ ...skuLineRow(ask, skuId, quantity), STOCK_NUM: stock }] : [];
  });
}

/**
 * Takes the goods from the sending store, and puts them on their way to the other one. `held` says which stock may be sent:
 * 'free' leaves out pieces promised to customers, 'onHand' includes them, for goods that these customers have ordered.
 */
export function ship(ask: Ask, transfer: Transfer, held: 'onHand' | 'free'): void {
  const { db } = ask;
  const { fromStoreId, toStoreId } = transfer;
  const lines = transfer.lines.filter(({ quantity }) => quantity > 0);
  if (!lines.length) throw new Refusal('单据没有商品，不能提交');
  if (!byId(db.stores, toStoreId)) throw new Refusal('请选择收货店铺');
  const short = shortLines(ask, transfer, held);
  if (short.length) throw new Refusal('可配库存不足！', short);
  for (const { skuId, quantity } of lines) {
    takeStock(db, fromStoreId, skuId, quantity);
    expectStock(db, toStoreId, skuId, quantity);
  }
  Object.assign(transfer, { lines, state: 'shipped', shippedOn: day() });
}

/** Adds the goods that have arrived to the stock of the receiving store. */
export function receive(db: Database, transfer: Transfer): void {
  for (const { skuId, quantity, difference } of transfer.lines) {
    expectStock(db, transfer.toStoreId, skuId, -quantity);
    takeStock(db, transfer.toStoreId, skuId, -(quantity + difference));
  }
  Object.assign(transfer, { state: 'received', receivedOn: day() });
}
