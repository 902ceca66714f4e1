import { tables } from '../../server/database';
import { day } from '../../server/days';

/** The photos of a bill's paper receipt. */
interface Receipt {
  /** The id of the bill. */
  id: string;
  photos: string[];
  userId: string;
  isSubmitted: boolean;
}

export interface ReturnLine {
  id: string;
  skuId: string;
  /** The quantity on the sold bill; 0 for goods that the customer gets in an exchange. */
  sold: number;
  returnedBefore: number;
  /** Below 0: the customer returns the goods; above 0: she gets them. */
  quantity: number;
  tagPrice: number;
  price: number;
  isGift?: boolean;
  remark: string;
}

/** A return or exchange that a clerk is preparing. It has no effect until it is on the store's open bill and settled. */
export interface ReturnDraft {
  /** The id of the sold bill. Each clerk has a draft of her own for it. */
  id: string;
  userId: string;
  /** "0" part return, "1" exchange for another style, "2" whole return, "3" exchange within the style. */
  operation: string;
  lines: ReturnLine[];
}

declare module '../../server/database' {
  interface Database {
    receipts: Receipt[];
    returnDrafts: ReturnDraft[];
  }
}

tables({
  receipts(db) {
    const [today, since] = [day(), day(-31)];
    // Only the demo's bills have receipts. Newer bills have ids from `newId`, which begin at 900000.
    const bills = db.bills.filter(({ id, state, soldAt }) => state === 'settled' && id < '900000' && soldAt >= since);
    return bills.flatMap(({ id, soldAt, clerkShares }, at) => {
      const turn = at % (soldAt < today ? 8 : 3);
      const photos = [`Style/Original/receipt-${id}.svg`];
      return turn ? { id, photos, userId: clerkShares[0]!.clerkId, isSubmitted: turn > 1 } : [];
    });
  },
  returnDrafts: () => [],
});
