// What the stores need approval for: each kind of document is a record that some other feature keeps.
import { byId } from '../../server/lookup';
import type { Database } from '../../server/database';
import { now } from '../../server/days';
import type { Ask } from '../../server/service';
import { skuRow, styleColorRow } from '../../goods/rows';
import { stockOf } from '../../goods/shelves';
import { isBeingPaid } from '../../cashier/bills/open';
import type { BillLine } from '../../cashier/tables/selling';
import { priceBefore, priceWith } from './discounts';

/** Who decides at a step: the store's manager, its branch or head office. */
export type Approver = 'manager' | 'branch' | 'office';

export interface Document {
  /** The record's own. */
  id: string;
  code: string;
  storeId: string;
  createdBy: string;
  createdAt: string;
  remark: string;
  /** Who has to agree, one after the other. */
  steps: Approver[];
  /** What the record itself says about its approval. */
  outcome?: 'agreed' | 'refused';
  /** The discount that it asks for, as a factor. */
  extraRate?: number;
  /** Nobody needs a decision any more. */
  isTooLate?: boolean;
}

interface DocumentType {
  id: number;
  name: string;
  find(db: Database): Document[];
  lines?(ask: Ask, id: string): object[];
  /** Lets the record know that its approval has ended. */
  finish?(db: Database, id: string, isAgreed: boolean, remark: string): void;
}

/** Some records know only their day. */
const timeOn = (date: string): string => [`${date} 09:30:00`, now()].sort()[0]!;

/** Someone of the store, for records that don't tell who made them. */
const someoneOf = (db: Database, storeId: string): string => db.users.find((user) => user.storeId === storeId)?.id ?? '';

/** Prices of a piece: on its tag, now, and as the document asks for. */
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

/** The counted stock holds already: head office only looks whether the count was sound. */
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

/** What a style is sold at while the stores promote it, of its present price. */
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

/** Papers that are only decided at a computer. */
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

/** Above this the store's manager decides alone. */
const smallDiscount = 0.85;

/** The bill gets to know of its outcome by a call of its own. */
const extraDiscount: DocumentType = {
  id: 160,
  name: '整单折扣',
  find: (db) =>
    db.extraDiscounts.flatMap(({ billId, rate: extraRate, askedBy: createdBy, askedAt: createdAt, reason: remark, outcome }) => {
      const bill = byId(db.bills, billId);
      // A customer who didn't want to wait has paid the full price.
      if (!bill || (bill.state === 'settled' && !outcome)) return [];
      const steps: Approver[] = extraRate < smallDiscount ? ['manager', 'office'] : ['manager'];
      // She would pay one amount for a bill of another, which could never be settled.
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
