import { sharesToReturn } from '../cashier/bills/clerks';
import { addLine } from '../cashier/bills/lines';
import type { Bill } from '../cashier/tables/selling';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import { Refusal } from '../server/service';
import type { ReturnDraft, ReturnLine } from './tables/afterSale';

/** The type of the bill that the cashier gets, by the draft's operation. */
const billTypes: Record<string, number> = { 0: 1, 1: 20, 2: 3, 3: 10 };

export const isExchange = ({ operation }: ReturnDraft) => operation === '1' || operation === '3';
export const leftOf = ({ sold, returnedBefore }: ReturnLine) => sold - returnedBefore;

/** What a bill has sold, and what has come back of it. A SKU can be on several lines, each with its own price. */
export function soldLines(db: Database, bill: Bill): ReturnLine[] {
  const back = db.bills
    .filter(({ soldBillId, state }) => soldBillId === bill.id && state === 'settled')
    .flatMap(({ lines }) => lines);
  return bill.lines
    .filter(({ quantity }) => quantity > 0)
    .map(({ id, skuId, quantity: sold, tagPrice, price, isGift }) => {
      const returnedBefore = back.reduce((sum, { soldLineId, quantity }) => (soldLineId === id ? sum - quantity : sum), 0);
      return { id, skuId, sold, returnedBefore, quantity: 0, tagPrice, price, isGift, remark: '' };
    });
}

/** Begins a return or exchange with all lines of the sold bill. Only for a whole return the quantities are filled in. */
export function newDraft(db: Database, sold: Bill, operation: string, userId = ''): ReturnDraft {
  if (!Object.hasOwn(billTypes, operation)) throw new Refusal('未知的退换货方式');
  const lines = soldLines(db, sold);
  if (!lines.some(leftOf)) throw new Refusal('该单据的商品已全部退回');
  if (operation === '2') for (const line of lines) line.quantity = -leftOf(line);
  return { id: sold.id, userId, operation, lines };
}

/** A line for goods that the customer gets in exchange. Another size or colour of the same style costs what she had paid. */
export function lineToGiveOut(db: Database, draft: ReturnDraft, skuId: string): ReturnLine {
  if (!isExchange(draft)) throw new Refusal('退货单不能添加换出商品');
  const sku = byId(db.skus, skuId);
  if (!sku) throw new Refusal('没有找到该商品');
  const bought = soldLines(db, byId(db.bills, draft.id)!).find((line) => byId(db.skus, line.skuId)!.styleId === sku.styleId);
  if (!bought && draft.operation === '3') throw new Refusal('同款换货只能换原单上的款式');
  const { tagPrice } = byId(db.styles, sku.styleId)!;
  const price = bought && !bought.isGift ? bought.price : sku.price;
  return { id: db.newId(), skuId, sold: 0, returnedBefore: 0, quantity: 0, tagPrice, price, remark: '' };
}

/** A return needs the store's open bill for itself. It replaces only the same clerk's earlier return of the same sale. */
export function checkCashierIsFree(db: Database, open: Bill, sold: Bill, userId = ''): void {
  if (open.storeId !== sold.storeId) throw new Refusal('请到原销售店铺办理退换货');
  // Goods on a parked return don't count as returned yet, so they could be returned twice.
  if (db.bills.some(({ state, soldBillId }) => state === 'parked' && soldBillId === sold.id)) {
    throw new Refusal('该单据有退换货在挂单中，请先取单处理');
  }
  if (!open.lines.length) return;
  if (open.soldBillId !== sold.id) throw new Refusal('收银台还有未结账的商品，请先结账或清空');
  if ((open.returnedBy ?? '') !== userId) throw new Refusal('同事正在收银台办理该单据的退换货，请先结账或清空');
}

/** Puts the return or exchange on the store's open bill, where it is settled like a sale. */
export function handToCashier(db: Database, draft: ReturnDraft, open: Bill): void {
  const sold = byId(db.bills, draft.id)!;
  checkCashierIsFree(db, open, sold, draft.userId);
  const lines = draft.lines.filter(({ quantity }) => quantity);
  if (!lines.some(({ quantity }) => quantity < 0)) throw new Refusal('请填写退回商品的数量');
  if (isExchange(draft) && !lines.some(({ quantity }) => quantity > 0)) throw new Refusal('请添加换出的商品并填写数量');

  // The open bill may still hold coupons, cards or points of the last customer.
  Object.assign(open, { lines: [], payments: [], couponCodes: [], cards: [], tagPoints: 0, cashedPoints: 0 });
  // `addLine` refuses returns, so the bill gets its final type only after the lines.
  open.type = 18;
  for (const { id, skuId, quantity, tagPrice, price, isGift, remark } of lines) {
    const takenBack = quantity < 0 && { isReturn: true, soldLineId: id };
    addLine(db, open, { skuId, quantity, tagPrice, price, isGift, remark, ...takenBack });
  }
  open.type = billTypes[draft.operation]!;
  open.soldBillId = sold.id;
  open.returnedBy = draft.userId;
  open.memberId = sold.memberId;
  // When a sale earned no points, its return must not take any away.
  open.noPoints = sold.noPoints;
  const back = open.lines.filter(({ soldLineId }) => soldLineId);
  open.clerkShares = structuredClone(sharesToReturn(db, sold, back));
}
