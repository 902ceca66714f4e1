import { storeClerks } from '../cashier/bills/clerks';
import { findGoods, stockOf, takeStock } from '../goods/shelves';
import { round } from '../reports/figures';
import type { Database } from '../server/database';
import { type Ask, Refusal } from '../server/service';
import { amountOf, goodsRow } from './rows';
import type { PickLine, PickOrder, PickState } from './tables/pickOrders';

export const stateNames: Record<PickState, string> = {
  toAccept: '待接单',
  toPick: '待配货',
  toShip: '待发货',
  shipped: '已发货',
  collected: '已自提',
  rejected: '已驳回',
};

/** The states in which the store still has work with the order. */
export const openStates: PickState[] = ['toAccept', 'toPick', 'toShip'];

/** The pick order that a call names by its own or its sub-order's id. With `states`, the order has to be in one of them. */
export function pickOrderOf({ db, text }: Ask, ...states: PickState[]): PickOrder {
  const order = db.pickOrders.find(({ id, subOrderId }) => id === text('picksub_id') || subOrderId === text('billsub_id'));
  if (!order) throw new Refusal('订单不存在');
  if (states.length && !states.includes(order.state)) throw new Refusal(`订单${stateNames[order.state]}，不能进行此操作`);
  return order;
}

export const sumOf = ({ lines }: PickOrder) => round(lines.reduce((sum, line) => sum + amountOf(line), 0));

/** Counts one scanned piece. `code` is a barcode or the id of a SKU. */
export function scanPiece(db: Database, order: PickOrder, code: string): void {
  const skuId = findGoods(db, code)?.sku?.id;
  const lines = order.lines.filter((line) => line.skuId === skuId);
  if (!lines.length) throw new Refusal('该商品不在本订单中');
  const line = lines.find(({ scanned, quantity }) => scanned < quantity);
  if (!line) throw new Refusal('该商品已扫描完毕');
  line.scanned++;
}

export function finishPicking(order: PickOrder): void {
  const missing = order.lines.reduce((sum, { scanned, quantity }) => sum + quantity - scanned, 0);
  if (missing) throw new Refusal(`还有${missing}件商品未扫描`);
  order.state = 'toShip';
}

export const isInStock = (db: Database, { storeId }: PickOrder, { skuId, quantity }: PickLine) =>
  stockOf(db, storeId, skuId).onHand >= quantity;

/** Takes the goods from the stock when they leave the store. */
export function handOver(db: Database, order: PickOrder, clerkId: string, state: 'shipped' | 'collected'): void {
  if (!storeClerks(db, order.storeId).some(({ id }) => id === clerkId)) throw new Refusal('发货导购不是本店员工');
  if (!order.lines.every((line) => isInStock(db, order, line))) throw new Refusal('库存不足，不能发货');
  for (const { skuId, quantity } of order.lines) takeStock(db, order.storeId, skuId, quantity);
  Object.assign(order, { clerkId, state });
}

function pickLineRow(ask: Ask, order: PickOrder, line: PickLine) {
  const { clothing_id, ...goods } = goodsRow(ask, line.skuId);
  return {
    ...goods,
    CLOTHING_ID: clothing_id,
    BILLSUB_ID: order.subOrderId,
    DEPARTMENT_ID: order.storeId,
    ordersub_nums: line.quantity,
    ordersub_ssum: amountOf(line),
    SCAN_NUMS: line.scanned,
    STOCK_NUM: stockOf(ask.db, order.storeId, line.skuId).free,
    STOCKSTART: isInStock(ask.db, order, line) ? '1' : '0',
    REJECT_REASON: line.rejectReason,
  };
}

export const pickLineRows = (ask: Ask, order = pickOrderOf(ask)) => order.lines.map((line) => pickLineRow(ask, order, line));
