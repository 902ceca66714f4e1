// The documents for which stores need approval. Each kind of document is a record of another feature.
import { byId } from '../../server/lookup';
import type { Database } from '../../server/database';
import { now } from '../../server/days';
import type { Ask } from '../../server/service';
import { skuRow, styleColorRow } from '../../goods/rows';
import { stockOf } from '../../goods/shelves';
import { isBeingPaid } from '../../cashier/bills/open';
import type { BillLine } from '../../cashier/tables/selling';
import { priceBefore, priceWith } from './discounts';

/** The approver at a step: the store's manager, the branch or head office. */
export type Approver = 'manager' | 'branch' | 'office';

export interface Document {
  /** The id of the record. */
  id: string;
  code: string;
  storeId: string;
  createdBy: string;
  createdAt: string;
  remark: string;
  /** The approvers who have to agree, in this order. */
  steps: Approver[];
  /** The outcome that the record itself holds. */
  outcome?: 'agreed' | 'refused';
  /** The discount that the document asks for, as a factor. */
  extraRate?: number;
  /** True when it is too late for a decision. */
  isTooLate?: boolean;
}

interface DocumentType {
  id: number;
  name: string;
  find(db: Database): Document[];
  lines?(ask: Ask, id: string): object[];
  /** Tells the record that its approval has ended, and how. */
  finish?(db: Database, id: string, isAgreed: boolean, remark: string): void;
}

/** A time for records that only store the day. */
const timeOn = (date: string): string => [`${date} 09:30:00`, now()].sort()[0]!;

/** A user of the store, for records that don't say who made them. */
const someoneOf = (db: Database, storeId: string): string => db.users.find((user) => user.storeId === storeId)?.id ?? '';

/** The prices of a piece: at the tag, now, and as the document asks for. */
function priced(quantity: number, tagPrice: number, price: number, asked = price) {
  return {
    BILLSUB_NUMS: quantity,
    BILLSUB_XPRICE: tagPrice,
    BILLSUB_SPECIAL_JPRICE: price,
    BILLSUB_SPECIAL_PRICE: asked,
    BILLSUB_SPECIAL_JRATE: price / tagPrice,
    BILLSUB_SPECIAL_RATE: asked / tagPrice,
    BILLSUB_UP_RATE: asked === price ? '1' : '0',
  };
}

const replenishment: DocumentType = {
  id: 0,
  name: '补货申请',
  find: (db) =>
    db.stockRequests
      .filter(({ kind, state }) => kind === 'replenishment' && state === 'submitted')
      .map(({ id, code, storeId, createdBy, submittedOn, remark, approval: outcome }) => {
        const createdAt = timeOn(submittedOn);
        return { id, code, storeId, createdBy, createdAt, remark, steps: ['manager'], outcome };
      }),
  lines: ({ db, user }, id) =>
    byId(db.stockRequests, id)!.lines.map(({ skuId, quantity }) => {
      const sku = byId(db.skus, skuId)!;
      return { ...skuRow(db, sku, user), ...priced(quantity, byId(db.styles, sku.styleId)!.tagPrice, sku.price) };
    }),
  finish(db, id, isAgreed) {
    byId(db.stockRequests, id)!.approval = isAgreed ? 'agreed' : 'refused';
  },
};

/** The counted stock is already booked. Head office only checks whether the count was sound. */
const stocktake: DocumentType = {
  id: 20,
  name: '盘点单',
  find: (db) =>
    db.stocktakes
      .filter(({ state }) => state === 'submitted' || state === 'reviewed')
      .map(({ id, code, storeId, submittedBy: createdBy, submittedAt: createdAt, remark, state }) => {
        const outcome = state === 'reviewed' ? 'agreed' : undefined;
        return { id, code, storeId, createdBy, createdAt, remark, steps: ['manager', 'office'], outcome };
      }),
  finish(db, id, isAgreed) {
    if (isAgreed) byId(db.stocktakes, id)!.state = 'reviewed';
  },
};

/** The part of its present price at which a style is sold while the stores promote it. */
const promotionRate = 0.8;

const promotion: DocumentType = {
  id: 40,
  name: '促销申请',
  find: (db) =>
    db.promotionRequests
      .filter(({ state }) => state !== '未提交')
      .map(({ id, storeId, userId: createdBy, date, suggestion: remark, state }) => {
        const outcome = ({ 已同意: 'agreed', 不同意: 'refused' } as const)[state as string];
        return { id, code: id, storeId, createdBy, createdAt: timeOn(date), remark, steps: ['branch', 'office'], outcome };
      }),
  lines({ db, user }, id) {
    const { storeId, styleColorIds } = byId(db.promotionRequests, id)!;
    return styleColorIds.map((styleColorId) => {
      const styleColor = byId(db.styleColors, styleColorId)!;
      const skus = db.skus.filter((sku) => sku.styleColorId === styleColorId);
      const held = skus.reduce((sum, sku) => sum + stockOf(db, storeId, sku.id).onHand, 0);
      const { tagPrice, salePrice } = byId(db.styles, styleColor.styleId)!;
      return { ...styleColorRow(db, styleColor, user), ...priced(held, tagPrice, salePrice, salePrice * promotionRate) };
    });
  },
  finish(db, id, isAgreed, opinion) {
    Object.assign(byId(db.promotionRequests, id)!, { state: isAgreed ? '已同意' : '不同意', opinion });
  },
};

/** Expense claims, which can only be decided at a computer. */
const expenses: DocumentType = {
  id: 100,
  name: '费用报销',
  find: (db) => db.expenseClaims.map((claim) => ({ ...claim, code: `BX${claim.id}`, steps: ['manager'] })),
};

const mallActivity: DocumentType = {
  id: 155,
  name: '商场活动',
  find: (db) =>
    db.mallActivities.map(({ id, storeId, name: remark, submittedAt: createdAt, approvedAt }) => {
      const outcome = approvedAt ? 'agreed' : undefined;
      const createdBy = someoneOf(db, storeId);
      return { id, code: `0${id}`, storeId, createdBy, createdAt, remark, steps: ['manager', 'office'], outcome };
    }),
  finish(db, id, isAgreed) {
    if (isAgreed) byId(db.mallActivities, id)!.approvedAt = now();
  },
};

/** The manager may agree to discounts down to this factor alone. Larger discounts also need head office. */
const smallDiscount = 0.85;

/** The outcome is written to the bill by a separate call, so there is no `finish` here. */
const extraDiscount: DocumentType = {
  id: 160,
  name: '整单折扣',
  find: (db) =>
    db.extraDiscounts.flatMap(({ billId, rate: extraRate, askedBy: createdBy, askedAt: createdAt, reason: remark, outcome }) => {
      const bill = byId(db.bills, billId);
      // The bill was settled without a decision, so the customer has paid the full price and the request is void.
      if (!bill || (bill.state === 'settled' && !outcome)) return [];
      const steps: Approver[] = extraRate < smallDiscount ? ['manager', 'office'] : ['manager'];
      // The customer is paying already. With a new price, the payment wouldn't fit the bill, and the bill could never be settled.
      const isTooLate = !outcome && isBeingPaid(db, bill);
      const { code, storeId } = bill;
      return { id: billId, code, storeId, createdBy, createdAt, remark, steps, outcome, extraRate, isTooLate };
    }),
  lines({ db, user }, id) {
    const discount = db.extraDiscounts.find(({ billId }) => billId === id)!;
    const line = ({ skuId, quantity, tagPrice, price, isGift }: BillLine) => ({
      ...skuRow(db, byId(db.skus, skuId)!, user),
      ...priced(quantity, tagPrice, priceBefore(discount, price), isGift ? 0 : priceWith(discount, price)),
      BILLSUB_FREE: isGift ? '1' : '0',
    });
    return byId(db.bills, id)!.lines.map(line);
  },
};

export const documentTypes: DocumentType[] = [replenishment, stocktake, promotion, expenses, mallActivity, extraDiscount];
